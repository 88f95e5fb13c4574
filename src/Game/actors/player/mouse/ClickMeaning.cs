using System.Numerics;
using Engine;

/// <summary>
/// What a click means. Each kind has a class, which tells whether a click is one of its kind, and what the hero does
/// then.
/// </summary>
/// <remarks>
/// For a new kind write such a class, and give it its place in <see cref="Of"/>. The next click with a mouse that
/// hasn't moved may go on with this one. It asks by the members below what that was, and never for the class.
/// </remarks>
/// <param name="Goal">The cell that it means.</param>
/// <param name="Aim">The way from the hero in which he charges if the press is held.</param>
abstract record ClickMeaning(Grid Goal, Vector2 Aim)
{
    readonly Ref<Wall>? _wall = Goal.GridEntity is Wall wall ? new(wall) : null;

    /// <summary>
    /// Whether it is a blow at a foe, or at one who has just gone: the hero doesn't want to get to the goal.
    /// </summary>
    public abstract bool IsBlow { get; }

    /// <summary>The foe whom it means, as long as he lives; null for none.</summary>
    public virtual Enemy? Foe => null;

    /// <summary>Whether a wall stood on the goal when the player clicked.</summary>
    public bool IsAtWall => _wall is not null;

    /// <summary>Whether that wall has fallen since.</summary>
    public bool HasOpened => _wall is { Now: null };

    /// <summary>The first kind that fits: a step out of danger comes first. Null where there is no floor.</summary>
    public static ClickMeaning? Of(RoomClick click) =>
        ClickedRefuge.Find(click) ?? ClickedBlow.Find(click) ?? ClickedCell.Find(click);

    /// <summary>Sends the hero. Called when the press has ended as a click.</summary>
    /// <param name="glance">What the player had seen when he pressed.</param>
    public abstract void Follow(PlayerController steering, Glance glance);

    /// <summary>The way in which the hero charges if the press is held.</summary>
    public virtual Direction ChargeWay(PlayerController steering) => DirUtil.ConvertInputToDirection(Aim);
}
