namespace Storvane.Player;

/// <summary>A particle atlas as its JSON file has it: named rectangles of one texture.</summary>
public sealed class AtlasData
{
    public Dictionary<string, Frame> frames = [];
    public Meta meta = new();

    public sealed class Frame
    {
        /// <summary>In texture coordinates, y counted from the bottom.</summary>
        public PosSize frame = new();
        /// <summary>The picture lies in the texture turned by a quarter turn.</summary>
        public bool rotated;
        /// <summary>Its width and height are the size at which the frame is drawn.</summary>
        public PosSize spriteSourceSize = new();
        public Pos pivot = new();
    }

    public sealed class Meta
    {
        /// <summary>The texture's file: beside the atlas, or a path of its own if it has a folder.</summary>
        public string? image;
    }

    public sealed class Pos
    {
        public float x, y;
    }

    public sealed class PosSize
    {
        public float x, y, w, h;
    }
}
