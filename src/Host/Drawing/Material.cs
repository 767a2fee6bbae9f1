using System.Numerics;
using SkiaSharp;

namespace Storvane.Host;

/// <summary>
/// How something is drawn: a <see cref="Storvane.Host.Look"/>, with the properties and keywords that it understands.
/// Plain data; the renderer turns it into paints and keeps those until something here changes.
/// </summary>
public sealed class Material
{
    private readonly Dictionary<string, Vector4> _numbers = [];
    private readonly Dictionary<string, Texture?> _textures = [];
    private readonly HashSet<string> _keywords = [];
    private Look _look = Look.Standard;
    private TextureWrap? _wrap;

    public Material()
    {
    }

    /// <summary>A copy with the same look, properties and keywords.</summary>
    public Material(Material other)
    {
        _look = other._look;
        _wrap = other._wrap;
        Color = other.Color;
        foreach (var (name, value) in other._numbers) _numbers[name] = value;
        foreach (var (name, value) in other._textures) _textures[name] = value;
        _keywords.UnionWith(other._keywords);
    }

    /// <summary>Can be swapped; properties and keywords stay.</summary>
    public Look Look
    {
        get => _look;
        set { _look = value; Version++; }
    }

    /// <summary>How an effect's textures go on beyond their edges; null leaves it to each texture.</summary>
    public TextureWrap? Wrap
    {
        get => _wrap;
        set { _wrap = value; Version++; }
    }

    /// <summary>The main colour, which effects know as "_Color".</summary>
    public SKColorF Color { get; set; } = new(1, 1, 1);

    /// <summary>The main texture, "_MainTex". A sprite draws its own instead.</summary>
    public Texture? MainTexture
    {
        get => GetTexture("_MainTex");
        set => SetTexture("_MainTex", value);
    }

    /// <summary>Grows with every change except those of the colour, which may change each frame and isn't part of every paint.</summary>
    public int Version { get; private set; }

    public IReadOnlyCollection<string> Keywords => _keywords;

    /// <summary>True when the look draws a texture of this name.</summary>
    public bool HasTexture(string name) => _look.Textures.Contains(name);

    public float GetFloat(string name, float otherwise = 0) => _numbers.TryGetValue(name, out var v) ? v.X : otherwise;
    public int GetInt(string name, int otherwise = 0) => _numbers.TryGetValue(name, out var v) ? (int)v.X : otherwise;
    public Vector4 GetVector(string name) => _numbers.GetValueOrDefault(name);
    public Texture? GetTexture(string name) => _textures.GetValueOrDefault(name);

    public void SetFloat(string name, float value) => SetVector(name, new Vector4(value, 0, 0, 0));
    public void SetInt(string name, int value) => SetFloat(name, value);

    public void SetVector(string name, Vector4 value)
    {
        if (_numbers.TryGetValue(name, out var old) && old == value)
            return;
        _numbers[name] = value;
        Version++;
    }

    public void SetTexture(string name, Texture? value)
    {
        if (_textures.TryGetValue(name, out var old) && ReferenceEquals(old, value))
            return;
        _textures[name] = value;
        Version++;
    }

    public void Enable(string keyword)
    {
        if (_keywords.Add(keyword))
            Version++;
    }

    public void Disable(string keyword)
    {
        if (_keywords.Remove(keyword))
            Version++;
    }

    public bool IsEnabled(string keyword) => _keywords.Contains(keyword);

    /// <summary>The textures' versions added up: when a picture changes, paints made from it have to be renewed.</summary>
    internal int TextureVersions
    {
        get
        {
            var sum = 0;
            foreach (var (_, texture) in _textures)
                sum += texture?.Version ?? 0;
            return sum;
        }
    }
}
