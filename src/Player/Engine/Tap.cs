namespace Storvane.Player;

/// <summary>
/// A tap on the story, in pixels from the bottom left of a screen of the given size. The space key taps outside it, where no object is.
/// </summary>
public readonly record struct Tap(int X, int Y, int ScreenWidth, int ScreenHeight);
