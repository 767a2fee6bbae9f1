using Storvane.Host;

namespace Storvane.Player;

/// <summary>A layer of the window that can be hidden and captured separately.</summary>
public interface IRenderLayer
{
    /// <summary>Larger is nearer to the reader.</summary>
    int Depth { get; }

    void RenderTo(RenderTarget target);

    void SetVisible(bool visible);
}
