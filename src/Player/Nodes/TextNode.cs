using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>Plain text in a layer: fixed, or the value of one of the scene object's variables.</summary>
public sealed class TextNode : DrawnNode
{
    private readonly TextDrawable _text;
    private readonly Description _description;

    private TextNode(Description description, WorldObject root, TextDrawable text) : base(description.id, description.layer!, root)
    {
        _description = description;
        _text = text;
    }

    public string Text => _text.Text.Text;

    public override void SetVariables(IReadOnlyDictionary<string, string> variables)
    {
        if (!string.IsNullOrEmpty(_description.variable))
            _text.Text.Text = variables.GetValueOrDefault(_description.variable) ?? "";
    }

    /// <summary>The text's own alpha counts only until it is tinted.</summary>
    protected override void SetTint(SKColorF color, float saturation) =>
        _text.Color = color * Tint.Saturate(new SKColorF(_description.r, _description.g, _description.b), saturation);

    public enum TextAlignment
    {
        Left,
        Center,
        Right,
    }

    public sealed class Description : NodeDescription
    {
        public string? text;

        /// <summary>In pixels of the canvas.</summary>
        public int fontSize = 16;

        public float r, g, b;
        public float a = 1;

        /// <summary>Which point of the text lies on the node's place.</summary>
        public TextAlignment alignment = TextAlignment.Center;

        public string? layer;

        /// <summary>The variable whose value is shown in place of the text.</summary>
        public string? variable;
    }

    public sealed class Builder : NodeBuilder<Description>
    {
        protected override Node? Create(IResources resources, Description description, TransformNode parent)
        {
            if (description.fontSize <= 0 || parent.GetOrAdd(description.layer) is not { } place)
                return null;

            var align = description.alignment switch
            {
                TextAlignment.Left => TextAlign.Left,
                TextAlignment.Right => TextAlign.Right,
                _ => TextAlign.Center,
            };
            var style = new TextStyle(description.fontSize) { Align = align, Markup = false };
            var text = new TextDrawable(new TextBlock(description.text ?? "", style))
            {
                Anchor = new Vector2((float)align / 2, 0.5f),
                Color = new SKColorF(description.r, description.g, description.b, description.a),
            };
            return new TextNode(description, new WorldObject(description.id, place) { Drawable = text }, text);
        }
    }
}
