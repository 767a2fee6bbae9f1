namespace Storvane.Player;

/// <summary>
/// A particle bundle as its JSON file has it: emitters, their particles, and sequences of emitters.
/// Times are in seconds, angles in radians; speeds, spins and gravity are given per 1/60 s.
/// </summary>
public sealed class BundleData
{
    public Emitter[] emitters = [];
    public Sequence[] sequences = [];

    public abstract class BaseEffect
    {
        public int id;
        public string? name;
    }

    public sealed class Emitter : BaseEffect
    {
        public Core core = new();
        public float spawnFrequencyMin, spawnFrequencyMax;
        /// <summary>Particles of one burst; the upper bound itself only counts when both are equal.</summary>
        public int spawnCountMin, spawnCountMax;
        public float duration;
        public bool infinite;
        public bool useGravity;
        public float gravity;
        /// <summary>Particles bounce at <see cref="floorY"/>, if that is above 0.</summary>
        public bool useFloor;
        public float floorY;
        public float rotation, autoRotation;
        public Settings particleSettings = new();
        public Spawn[] childs = [];
    }

    public sealed class Core
    {
        /// <summary>"box", "circle" or "ring".</summary>
        public string? type;
        public Params @params = new();
    }

    public sealed class Params
    {
        public float radius;
        /// <summary>Particles head away from the centre instead of along the emitter's rotation.</summary>
        public bool radial;
        public float angle;
        public bool uniform;
        public float width, height;
    }

    /// <summary>Look, motion and life of an emitter's particles.</summary>
    public sealed class Settings
    {
        /// <summary>0 for the frame named <see cref="componentID"/>, 1 for the animation of that name.</summary>
        public int componentType;
        public string? componentID;
        public ComponentParams componentParams = new();
        public float durationMin, durationMax;
        public float distanceMin, distanceMax;
        public string? distanceEase;
        public float moveSpeedMin, moveSpeedMax;
        public float bounceFacMin, bounceFacMax;
        public float frictionMin, frictionMax;
        public bool useMotion, useRotation, useAlpha, useScale, useTint, useChilds, useSpawns;
        public bool stopOnBounce;
        /// <summary>Under gravity the particle points where it is going.</summary>
        public bool align;
        /// <summary>0 covers what is behind, anything else adds light to it.</summary>
        public int blendMode;
        public float rotationSpeedMin, rotationSpeedMax;
        public bool randomRotationDirection, randomStartRotation;
        public bool fadeIn;
        public float fadeInDurationFac;
        public string? fadeInEase;
        public float alphaStartMin, alphaStartMax;
        public float alphaEndMin, alphaEndMax;
        public string? alphaEase;
        /// <summary>0xRRGGBB; the top byte means nothing.</summary>
        public uint tintStart, tintEnd;
        public string? tintEase;
        public bool scaleIn;
        public float scaleInDurationFac;
        public string? scaleInEase;
        public bool uniformScale;
        public float scaleXStartMin, scaleXStartMax;
        public float scaleXEndMin, scaleXEndMax;
        public string? scaleXEase;
        public float scaleYStartMin, scaleYStartMax;
        public float scaleYEndMin, scaleYEndMax;
        public string? scaleYEase;
        public float scaleStartMin, scaleStartMax;
        public float scaleEndMin, scaleEndMax;
        public string? scaleEase;
        /// <summary>Elements that live and move with the particle.</summary>
        public Spawn[] childs = [];
        public Spawns spawn = new();
    }

    public sealed class ComponentParams
    {
        /// <summary>Seconds each frame of an animation is shown.</summary>
        public float animationSpeedMin, animationSpeedMax;
        public float anchorX, anchorY;
        public bool loop;
    }

    public sealed class Spawn
    {
        /// <summary>0 for an emitter, 1 for a sequence.</summary>
        public int type;
        public int id;
        public bool adoptRotation;
    }

    /// <summary>What a particle leaves behind at the events of its life.</summary>
    public sealed class Spawns
    {
        public Spawn[] onStart = [], onHalfway = [], onBounce = [], onComplete = [];
    }

    public sealed class Sequence : BaseEffect
    {
        public float delay;
        public EffectSettings[] effects = [];
    }

    /// <summary>One entry of a sequence.</summary>
    public sealed class EffectSettings
    {
        /// <summary>The emitter's id as text, if <see cref="componentType"/> is 2.</summary>
        public string? componentId;
        public int componentType;
        /// <summary>Counted from the start of the sequence.</summary>
        public float delay;
        public float rotationMin, rotationMax;
    }
}
