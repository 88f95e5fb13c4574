using System.Numerics;
using Engine;

/// <summary>What a click means.</summary>
/// <param name="Goal">The cell to which the hero walks, or whose thing, wall or foe he uses or strikes.</param>
/// <param name="Foe">The foe whom he strikes; null for none.</param>
/// <param name="ChargeAim">The way from the hero in which he charges if the press is held.</param>
/// <param name="HasGone">It was to be a blow, but whoever stood there had gone already.</param>
readonly record struct ClickMeaning(
    Grid Goal,
    Ref<Enemy>? Foe = null,
    Vector2 ChargeAim = default,
    bool HasGone = false
)
{
    public bool IsAtFoe => Foe is not null || HasGone;

    /// <summary>The wall on the clicked cell; null for none.</summary>
    public Ref<Wall>? Wall { get; } = Goal.GridEntity is Wall wall ? new(wall) : null;

    /// <summary>Whether that wall has fallen since.</summary>
    public bool HasOpened => Wall is { Now: null };

    /// <summary>It is one blow too many, which strikes the air and doesn't lead into the gap.</summary>
    public bool IsTooLate => HasGone || HasOpened || Foe is { Now: null };
}
