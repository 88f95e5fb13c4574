using System.Numerics;

/// <summary>
/// What a click means. Each kind has a class, which tells whether a click is one of its kind, and what the hero does
/// then.
/// </summary>
/// <param name="Goal">The cell that it means.</param>
/// <param name="Aim">The way from the hero in which he charges if the press is held.</param>
abstract record ClickMeaning(Grid Goal, Vector2 Aim)
{
    /// <summary>Whether the hero strikes what is on the goal, and doesn't want to get there.</summary>
    public abstract bool IsBlow { get; }

    /// <summary>The first kind that fits: a step out of danger comes first. Null where there is no floor.</summary>
    public static ClickMeaning? Of(RoomClick click) =>
        ClickedRefuge.Find(click) ?? ClickedBlow.Find(click) ?? ClickedCell.Find(click);

    /// <summary>Sends the hero. Called when the press has ended as a click.</summary>
    /// <param name="glance">What the player had seen when he pressed.</param>
    public abstract void Follow(PlayerController steering, Glance glance);

    /// <summary>The way in which the hero charges if the press is held.</summary>
    /// <param name="from">The cell to which he still steps before that.</param>
    public virtual Direction ChargeWay(Grid? from) => DirUtil.ConvertInputToDirection(Aim);
}
