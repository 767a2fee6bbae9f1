namespace Storvane.Player;

/// <summary>
/// A tap on the story, in pixels from the bottom left of a screen of the given size. That of the space key lies outside, on no object.
/// </summary>
public readonly record struct Tap(int X, int Y, int ScreenWidth, int ScreenHeight);
