namespace Storvane.Player.Commands;

/// <summary>The reader must tap often enough in time.</summary>
public sealed class Count : InputCommand
{
    public int count;
    public float time;
    public string? nextID;
    public string? failID;
}

/// <summary>The reader must tap as frames pass a mark.</summary>
public sealed class Rythm : InputCommand
{
    public float speed;
    public float width, height;
    public string? bkgImg;
    public float markX;
    public string? markImg;
    public List<string>? frames;
    public Color frameColor = new();
    public Color framePassColor = new();
    public Color frameFailColor = new();
    public string? nextID;
    public string? failID;

    public sealed class Color
    {
        public float r = 1, g = 1, b = 1, a = 1;
    }
}
