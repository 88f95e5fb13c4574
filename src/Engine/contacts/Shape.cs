using System.Numerics;

namespace Engine;

/// <summary>
/// The part of an object that can meet others: a hit, a pick-up, a trap. It moves nothing. Its events are raised once
/// when another shape comes and once when it goes.
/// </summary>
public abstract class Shape : Component
{
    /// <summary>The name of its layer; a table of the game tells which layers meet.</summary>
    public string layer = "Default";

    public Vector2 offset;

    /// <summary>The shape never moves while it is switched on, and costs next to nothing.</summary>
    public bool isStill;

    readonly List<Shape> _touching = [];

    public event Action<Shape>? ContactBegan,
        ContactEnded;

    /// <summary>The shapes that touch this one now.</summary>
    public IReadOnlyList<Shape> Touching => _touching;

    /// <summary>The middle in the world, after the newest pass or query.</summary>
    public Vector2 Middle { get; private protected set; }

    internal int LayerNumber { get; private set; }

    /// <summary>A new number each time that the shape is switched on.</summary>
    internal int Number { get; set; }
    internal Vector2 Least { get; private protected set; }
    internal Vector2 Most { get; private protected set; }

    /// <summary>Half axes of a box in the world; a circle has only its radius.</summary>
    internal Vector2 Right { get; private protected set; }
    internal Vector2 Up { get; private protected set; }
    internal float Radius { get; private protected set; }

    protected override void Enabled()
    {
        LayerNumber = Game.Contacts.LayerOf(layer);
        Place();
        Game.Contacts.Add(this);
    }

    protected override void Disabled()
    {
        Game.Contacts.Remove(this);
        _touching.Clear();
    }

    /// <summary>Works out where it lies in the world now.</summary>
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
