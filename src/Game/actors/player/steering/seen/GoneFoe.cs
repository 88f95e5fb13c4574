using Engine;

/// <summary>A foe who has left a cell.</summary>
/// <param name="Foe">He may have fallen.</param>
/// <param name="Look">Where his picture was.</param>
/// <param name="At">The real time at which he left.</param>
readonly record struct GoneFoe(Ref<Enemy> Foe, Grid Cell, Area Look, double At)
{
    public bool HasFallen => Foe.Now is not { IsDie: false };

    /// <summary>The foe if he is on another cell by now; null if he has fallen or dived.</summary>
    public Enemy? Elsewhere => Foe.Now is { IsDie: false, ThisGrid: not null } foe ? foe : null;
}
