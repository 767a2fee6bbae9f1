namespace Storvane.Skeletal;

/// <summary>What plays on a track, in numbers and names, so that it can go on from there another time.</summary>
/// <param name="Time">Seconds into the animation; 0 for one that runs for ever, whose moment tells nothing.</param>
/// <param name="Stopped">It plays no longer, but its pose is still seen.</param>
/// <param name="Fade">
/// How much was seen, from 0 to 1, of one that was stopped while it took over from the motion before it in the list; null for all.
/// </param>
public sealed record Motion(string Animation, int Track, int PlayTimes, float Speed, float Time, bool Stopped, float? Fade = null);
