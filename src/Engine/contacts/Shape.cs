using System.Numerics;

namespace Engine;

/// <summary>
/// The part of an object that can meet others: a hit, a pick-up, a trap. It moves nothing. Who subscribes to its events
/// is told once when another shape comes and once when it goes.
/// </summary>
public abstract class Shape : Component
{
    /// <summary>One of the layers that the game names; a table tells which of them meet.</summary>
    public string layer = "Default";

    public Vector2 offset;

    /// <summary>It never moves while it is switched on, and costs next to nothing.</summary>
    public bool isStill;

    readonly List<Shape> _touching = [];

    public event Action<Shape>? ContactBegan,
        ContactEnded;

    /// <summary>Those present now.</summary>
    public IReadOnlyList<Shape> Touching => _touching;

    /// <summary>The middle in the world, after the newest pass or query.</summary>
    public Vector2 Middle { get; private protected set; }

    internal int LayerNumber { get; private set; }
    internal int Activation { get; private set; }
    internal int Number { get; set; } = -1;
    internal Vector2 Least { get; private protected set; }
    internal Vector2 Most { get; private protected set; }

    /// <summary>Half axes of a box in the world; a circle has only its radius.</summary>
    internal Vector2 Right { get; private protected set; }
    internal Vector2 Up { get; private protected set; }
    internal float Radius { get; private protected set; }

    protected override void Enabled()
    {
        LayerNumber = Game.Contacts.LayerOf(layer);
        Activation++;
        Place();
        Game.Contacts.Add(this);
    }

    protected override void Disabled()
    {
        Game.Contacts.Remove(this);
        _touching.Clear();
    }

    /// <summary>Reads where it is now.</summary>
    internal abstract void Place();

    internal void Begin(Shape other)
    {
        _touching.Add(other);
        ContactBegan.Tell(other, "contacts", this);
    }

    internal void End(Shape other)
    {
        _touching.Remove(other);
        ContactEnded.Tell(other, "contacts", this);
    }
}

public sealed class BoxShape : Shape
{
    public Vector2 size = Vector2.One;

    /// <summary>Degrees, on top of the object's own angle.</summary>
    public float angle;

    internal override void Place()
    {
        Matrix3x2 world = Object.ToWorld;
        (float sin, float cos) = angle == 0 ? (0, 1) : MathF.SinCos(angle * MathF.PI / 180);
        SetWorld(
            Vector2.Transform(offset, world),
            Vector2.TransformNormal(new Vector2(cos, sin) * size.X / 2, world),
            Vector2.TransformNormal(new Vector2(-sin, cos) * size.Y / 2, world)
        );
    }

    internal void SetWorld(Vector2 middle, Vector2 right, Vector2 up)
    {
        (Middle, Right, Up) = (middle, right, up);
        Vector2 reach = Vector2.Abs(right) + Vector2.Abs(up);
        (Least, Most) = (middle - reach, middle + reach);
    }
}

public sealed class CircleShape : Shape
{
    public float radius = 0.5f;

    internal override void Place()
    {
        Matrix3x2 world = Object.ToWorld;
        SetWorld(
            Vector2.Transform(offset, world),
            radius * Math.Max(new Vector2(world.M11, world.M12).Length(), new Vector2(world.M21, world.M22).Length())
        );
    }

    internal void SetWorld(Vector2 middle, float worldRadius)
    {
        (Middle, Radius) = (middle, worldRadius);
        (Least, Most) = (middle - new Vector2(worldRadius), middle + new Vector2(worldRadius));
    }
}
