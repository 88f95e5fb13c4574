using System.Numerics;

namespace Engine;

/// <summary>How a text is written. All lengths are canvas units.</summary>
public sealed record TextLook
{
    /// <summary>A file of the fonts folder without its ending.</summary>
    public string font = "text";
    public float size = 32;

    /// <summary>
    /// The text shrinks down to this size to fit its room, and further before it runs over; 0 = it never shrinks.
    /// </summary>
    public float leastSize;

    public Color color = Color.White;

    /// <summary>How far the outline reaches beyond the letters; 0 = none.</summary>
    public float outline;
    public Color outlineColor = Color.Parse("#2a1838");

    /// <summary>Where the shadow lies, y upwards. It has the shape of the outline.</summary>
    public Vector2 shadow;
    public Color shadowColor = Color.Clear;

    /// <summary>From one line to the next, as a share of the letter size.</summary>
    public float lineHeight = 1.25f;
    public Spot align = Spot.Center;
    public bool wraps = true;

    /// <summary>Ends with "…" where the room ends; otherwise it runs over.</summary>
    public bool shortens;

    internal bool IsCentered => align.Anchor.X == 0.5f;
}
