using Storvane.Host;

namespace Storvane.Player;

/// <summary>One of the pictures that lie over one another on the screen and can be captured each for itself.</summary>
public interface IRenderLayer
{
    /// <summary>Larger is nearer to the reader.</summary>
    int Depth { get; }

    void RenderTo(RenderTarget target);

    void SetVisible(bool visible);
}
