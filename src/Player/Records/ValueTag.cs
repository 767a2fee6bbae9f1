namespace Storvane.Player;

/// <summary>The byte before every stored value. Below the count of a file's classes it is a class's index instead.</summary>
internal enum ValueTag : byte
{
    Int = 248,
    Float,
    String,
    PooledString,
    List,
    Dictionary,
    Null = 255,
}
