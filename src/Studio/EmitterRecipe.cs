/*
 * Builds the settings of particle emitters through chained calls. Emitter makes the object, and
 * each further method changes that same object and returns it, so a half-finished chain kept in a
 * variable changes along with what is built on it. Where methods set the same fields the last call
 * wins, which makes the order matter for Always, Once and For, and for the methods that choose
 * where particles start. Degrees and some other units are converted here to what the data holds.
 * Emitters refer to one another by id, through With and Leaving.
 */
using SkiaSharp;
using Storvane.Player;

namespace Storvane.Studio;

/// <summary>Describes particle emitters step by step. Lengths are canvas pixels, times seconds, angles degrees.</summary>
public static class EmitterRecipe
{
    /// <summary>
    /// The plain circle is only a start, which FromStrip, FromPoint and FromRing replace. The
    /// anchor of one half puts the middle of the picture on the particle.
    /// </summary>
    public static BundleData.Emitter Emitter(int id, string picture, float heading) => new()
    {
        id = id,
        rotation = Radians(heading),
        core = new() { type = "circle" },
        particleSettings = new() { componentID = picture, componentParams = new() { anchorX = 0.5f, anchorY = 0.5f } },
    };

    /// <summary>Names the emitter, so that an effect can start with it.</summary>
    public static BundleData.Emitter Named(this BundleData.Emitter emitter, string name)
    {
        emitter.name = name;
        return emitter;
    }

    /// <summary>Plays the picture of that name as an animation, over and over.</summary>
    public static BundleData.Emitter Animated(this BundleData.Emitter emitter, float length, int frames)
    {
        var settings = emitter.particleSettings;
        settings.componentType = 1;
        // The data wants seconds for each frame: 8 frames in 0.8 s give 0.1. Equal limits make all
        // particles play at the same pace. The number of frames must not be 0.
        settings.componentParams.animationSpeedMin = settings.componentParams.animationSpeedMax = length / frames;
        settings.componentParams.loop = true;
        return emitter;
    }

    /// <summary>
    /// Equal limits fix the number of particles in a spawn. The other timing fields stay as they
    /// are, so after Always this sets how many come each time.
    /// </summary>
    public static BundleData.Emitter Once(this BundleData.Emitter emitter, int count)
    {
        emitter.spawnCountMin = emitter.spawnCountMax = count;
        return emitter;
    }

    /// <summary>
    /// The pause between spawns varies by half around its mean: 10 a second gives 0.05 to 0.15 s.
    /// The rate must be above 0. The closing Once(1) overwrites an earlier count, so a different
    /// one has to be set after this call.
    /// </summary>
    public static BundleData.Emitter Always(this BundleData.Emitter emitter, float aSecond)
    {
        emitter.infinite = true;
        emitter.spawnFrequencyMin = 0.5f / aSecond;
        emitter.spawnFrequencyMax = 1.5f / aSecond;
        return emitter.Once(1);
    }

    /// <summary>
    /// Ends what Always began but keeps its frequencies, so it belongs after Always. The other way
    /// round, Always would make the emitter infinite again.
    /// </summary>
    public static BundleData.Emitter For(this BundleData.Emitter emitter, float seconds)
    {
        (emitter.infinite, emitter.duration) = (false, seconds);
        return emitter;
    }

    /// <summary>Particles start in a strip across their heading.</summary>
    public static BundleData.Emitter FromStrip(this BundleData.Emitter emitter, float across, float along)
    {
        // Width runs along the heading and height across it, which is why the arguments seem to
        // change places.
        emitter.core = new() { type = "box", @params = new() { width = along, height = across } };
        return emitter;
    }

    /// <summary>Particles head away from a point, within an angle around the emitter's heading.</summary>
    public static BundleData.Emitter FromPoint(this BundleData.Emitter emitter, float radius, float angle)
    {
        emitter.core = new() { type = "circle", @params = new() { radius = radius, angle = Radians(angle), radial = true } };
        return emitter;
    }

    public static BundleData.Emitter FromRing(this BundleData.Emitter emitter, float radius)
    {
        // The angle is a full turn and already in radians, so it doesn't go through Radians as in
        // FromPoint.
        emitter.core = new() { type = "ring", @params = new() { radius = radius, angle = MathF.Tau, radial = true, uniform = true } };
        return emitter;
    }

    public static BundleData.Emitter Living(this BundleData.Emitter emitter, float min, float max)
    {
        (emitter.particleSettings.durationMin, emitter.particleSettings.durationMax) = (min, max);
        return emitter;
    }

    /// <summary>
    /// Distances are given in pixels as seen: for 64 pixels, 64 / 0.64 = 100 is stored.
    /// </summary>
    public static BundleData.Emitter Travelling(this BundleData.Emitter emitter, float min, float max, string ease = "linear")
    {
        // The player covers 0.64 of what the file says.
        var settings = emitter.particleSettings;
        (settings.useMotion, settings.distanceMin, settings.distanceMax, settings.distanceEase) = (true, min / 0.64f, max / 0.64f, ease);
        return emitter;
    }

    /// <summary>Speed and pull in pixels per 1/60 s.</summary>
    public static BundleData.Emitter Thrown(this BundleData.Emitter emitter, float min, float max, float pull)
    {
        // Turns on motion as Travelling does, but sets speeds instead of distances. The pull is
        // stored with its sign turned, so 0.3 becomes a gravity of -0.3.
        var settings = emitter.particleSettings;
        (settings.useMotion, settings.moveSpeedMin, settings.moveSpeedMax) = (true, min, max);
        (emitter.useGravity, emitter.gravity) = (true, -pull);
        return emitter;
    }

    /// <summary>Thrown particles bounce at a height, which must be above 0, and keep a share of their speed.</summary>
    public static BundleData.Emitter Bouncing(this BundleData.Emitter emitter, float height, float kept)
    {
        // The share kept varies between 70% of the given value and all of it: 0.5 gives 0.35 to
        // 0.5. Neither motion nor gravity is turned on here, so Thrown is needed too.
        var settings = emitter.particleSettings;
        (emitter.useFloor, emitter.floorY) = (true, height);
        (settings.bounceFacMin, settings.bounceFacMax) = (kept * 0.7f, kept);
        (settings.frictionMin, settings.frictionMax) = (0.2f, 0.5f);
        return emitter;
    }

    /// <summary>
    /// All particles get the same start and end values, since both limits are equal. A fadeIn of 0
    /// or less turns the fading in off.
    /// </summary>
    public static BundleData.Emitter Fading(
        this BundleData.Emitter emitter, float from, float to = 0, float fadeIn = 0, string ease = "linear")
    {
        var settings = emitter.particleSettings;
        (settings.useAlpha, settings.alphaEase) = (true, ease);
        settings.alphaStartMin = settings.alphaStartMax = from;
        settings.alphaEndMin = settings.alphaEndMax = to;
        (settings.fadeIn, settings.fadeInDurationFac) = (fadeIn > 0, fadeIn);
        return emitter;
    }

    public static BundleData.Emitter Sized(
        this BundleData.Emitter emitter, (float Min, float Max) from, (float Min, float Max) to, string ease = "linear")
    {
        var settings = emitter.particleSettings;
        (settings.useScale, settings.uniformScale, settings.scaleEase) = (true, true, ease);
        (settings.scaleStartMin, settings.scaleStartMax) = from;
        (settings.scaleEndMin, settings.scaleEndMax) = to;
        return emitter;
    }

    /// <summary>
    /// An SKColor as a number is ARGB, and the mask removes the alpha: 0xFFF4A64A becomes 0xF4A64A.
    /// How transparent the colours are is therefore lost here; Fading sets that separately.
    /// </summary>
    public static BundleData.Emitter Colored(this BundleData.Emitter emitter, SKColor from, SKColor to)
    {
        var settings = emitter.particleSettings;
        (settings.useTint, settings.tintStart, settings.tintEnd) = (true, (uint)from & 0xFFFFFF, (uint)to & 0xFFFFFF);
        return emitter;
    }

    /// <summary>Particles start at a random angle and keep turning, at most so many degrees a second.</summary>
    public static BundleData.Emitter Spinning(this BundleData.Emitter emitter, float most)
    {
        var settings = emitter.particleSettings;
        settings.useRotation = settings.randomStartRotation = settings.randomRotationDirection = true;
        // Converts degrees a second into radians per 1/60 s: 180 becomes π / 60, about 0.052. Only
        // the upper limit is set, and the lower one keeps its value.
        settings.rotationSpeedMax = Radians(most) / 60;
        return emitter;
    }

    public static BundleData.Emitter AsLight(this BundleData.Emitter emitter)
    {
        emitter.particleSettings.blendMode = 1;
        return emitter;
    }

    /// <summary>
    /// Replaces the list from an earlier call, so all ids have to be passed at once. They are the
    /// ids that were given to Emitter.
    /// </summary>
    public static BundleData.Emitter With(this BundleData.Emitter emitter, params int[] ids)
    {
        emitter.childs = Entries(ids);
        return emitter;
    }

    /// <summary>
    /// Without useSpawns the list would be there but not turned on. A second call replaces the ids
    /// of the first, as in With.
    /// </summary>
    public static BundleData.Emitter Leaving(this BundleData.Emitter emitter, params int[] ids)
    {
        emitter.particleSettings.useSpawns = true;
        emitter.particleSettings.spawn.onComplete = Entries(ids);
        return emitter;
    }

    private static BundleData.Spawn[] Entries(int[] ids) => [.. ids.Select(id => new BundleData.Spawn { id = id })];

    private static float Radians(float degrees) => degrees * MathF.PI / 180;
}
