using Engine;

/// <summary>A foe who has left a cell.</summary>
/// <param name="Foe">He may have fallen.</param>
/// <param name="Look">Where his picture was.</param>
/// <param name="At">The real time at which he left.</param>
readonly record struct GoneFoe(Ref<Enemy> Foe, Grid Cell, Area Look, double At)
{
    public bool HasFallen => Foe.Now is not { IsDie: false };
}
