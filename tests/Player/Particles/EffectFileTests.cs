using System.Numerics;
using System.Text.Json;
using Xunit;

namespace Storvane.Player.Tests;

public sealed class EffectFileTests
{
    [Fact]
    public void ABundleIsReadInAnyLetterCaseAndWhatItLacksIsEmpty()
    {
        var bundle = EffectJson.Read<BundleData>("""
            {
              "maxParticles": 5,
              "emitters": [{
                "ID": 3, "name": "Rain", "core": null, "childs": null,
                "particleSettings": { "componentid": "drop", "tintStart": 4281558681 }
              }],
              "sequences": [{ "id": 3, "effects": [{ "componentid": "12" }] }]
            }
            """)!;

        var emitter = Assert.Single(bundle.emitters);
        Assert.Equal((3, "drop", 0xFF336699), (emitter.id, emitter.particleSettings.componentID, emitter.particleSettings.tintStart));
        Assert.Empty(emitter.childs);
        Assert.Empty(emitter.particleSettings.spawn.onComplete);
        Assert.Equal("12", bundle.sequences[0].effects[0].componentId);

        Assert.Null(EffectJson.Read<BundleData>("null"));
        Assert.Throws<JsonException>(() => EffectJson.Read<BundleData>("""{ "emitters": [null] }"""));
        Assert.Throws<JsonException>(() => EffectJson.Read<AtlasData>("""{ "frames": { "drop": null } }"""));
    }

    [Fact]
    public void AFrameIsAnchoredAndMayLieTurnedInTheTexture()
    {
        var frame = Frame(x: 0.25f, y: 0.5f, w: 0.125f, h: 0.25f);
        var still = new SpriteFrame(frame, Vector2.Zero);
        Assert.Equal([new(0, 20), new(10, 20), new(10, 0), new(0, 0)], still.GetVertices().ToArray());
        Assert.Equal(new Vector4(5, 10, 5, 10), still.GetBounds());
        Assert.Equal(new Vector2(0.25f, 0.75f), still.GetUVs(0)[0]);

        frame.rotated = true;
        var turned = new SpriteFrame(frame, new Vector2(0.5f));
        Assert.Equal(new Vector4(5, 10, 0, 0), turned.GetBounds());
        Assert.Equal(new Vector2(0.375f, 0.75f), turned.GetUVs(0)[0]);
        Assert.Equal(new Vector4(0.125f, 0.25f, 0.25f, 0.5f), turned.GetUVRect(0, out var rotated));
        Assert.True(rotated);
    }

    [Theory]
    [InlineData(0.1f, false, 0.25f, 2)]
    [InlineData(0.1f, false, 0.75f, 4)]
    [InlineData(0.1f, true, 0.75f, 2)]
    [InlineData(0f, true, 100f, 0)]
    public void AnAnimationHoldsItsLastFrameOrLoops(float frameDuration, bool loop, float time, int frame) =>
        Assert.Equal(frame, new SpriteAnimation(Enumerable.Repeat(Frame(), 5), default, frameDuration, loop).FrameIndexAt(time));

    [Theory]
    [InlineData("easeOutQuad", 0.5f, 0.75f)]
    [InlineData("EASEOUTQUAD", 0.5f, 0.5f)]
    [InlineData(null, 0.5f, 0.5f)]
    [InlineData("easeInSine", 0.5f, 0.292893f)]
    [InlineData("easeInOutCubic", 0.75f, 0.9375f)]
    [InlineData("easeInExpo", 0.5f, 0.03125f)]
    [InlineData("easeOutCirc", 0.5f, 0.866025f)]
    [InlineData("easeOutBack", 0.5f, 1.087698f)]
    [InlineData("easeInOutBack", 0.25f, -0.099682f)]
    [InlineData("easeOutElastic", 0.25f, 0.911612f)]
    [InlineData("easeInOutElastic", 0.25f, 0.011969f)]
    [InlineData("easeOutBounce", 0.5f, 0.765625f)]
    [InlineData("easeInOutBounce", 0.75f, 0.882813f)]
    public void CurvesFollowTheirEquations(string? name, float time, float value)
    {
        var ease = ParticleEasing.FromName(name);
        Assert.Equal(value, ease(time, 0, 1, 1), 1e-5f);
        Assert.Equal(10 + 4 * value, ease(time * 2, 10, 4, 2), 1e-4f);
        Assert.Equal((10f, 14f), (ease(0, 10, 4, 2), ease(2, 10, 4, 2)));
    }

    private static AtlasData.Frame Frame(float x = 0, float y = 0, float w = 1, float h = 1) => new()
    {
        frame = new() { x = x, y = y, w = w, h = h },
        spriteSourceSize = new() { w = 10, h = 20 },
        pivot = new() { x = 0.5f, y = 0.5f },
    };
}
