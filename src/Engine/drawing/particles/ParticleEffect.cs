using System.Numerics;

namespace Engine;

/// <summary>
/// How a cloud of small pictures comes, moves and goes. Lengths are cells in the world and canvas units on screens.
/// </summary>
[Folder("effects/particles")]
public sealed class ParticleEffect : ContentRecord, IChecked
{
    /// <summary>Each particle gets one of these pictures; without any it is a plain soft dot of light.</summary>
    public Picture[] pictures = [];

    /// <summary>How many begin at once at the start, and how many follow each second.</summary>
    public int burst;
    public float perSecond;

    /// <summary>For how many seconds new ones follow; 0 = as long as it is switched on.</summary>
    public float seconds;

    public required Span life;
    public Span speed;

    /// <summary>Degrees against the clock; 0 flies to the right.</summary>
    public Span angle = new(0, 360);

    /// <summary>Particles begin somewhere in this room around the middle.</summary>
    public Vector2 room;
    public Vector2 gravity;

    /// <summary>The part of the speed that is lost in a second, below 1.</summary>
    public float drag;

    public Span size = new(1, 1);

    /// <summary>The size at the end, as a part of the first one.</summary>
    public float sizeAtEnd = 1;

    /// <summary>The angle of the picture at the start, in degrees against the clock.</summary>
    public Span turn;

    /// <summary>How many degrees it turns in a second.</summary>
    public Span spin;
    public Color color = Color.White;
    public Color colorAtEnd = Color.White.WithAlpha(0);
    public bool additive;

    /// <summary>How much the light map darkens it, from 0 to 1.</summary>
    public float lit;

    public void Check(ContentCheck check)
    {
        check.That(drag is >= 0 and < 1, drag);
        check.That(life.Least > 0, life);
    }
}
