namespace Storvane.Skeletal;

/// <summary>What plays on a track, in numbers and names, so that it can go on from there another time.</summary>
/// <param name="Time">Seconds into the animation; 0 for one that runs for ever, whose moment tells nothing.</param>
/// <param name="Stopped">It plays no longer, but its pose is still seen.</param>
public sealed record Motion(string Animation, int Track, int PlayTimes, float Speed, float Time, bool Stopped);
