using Engine;

/// <summary>A foe that has left a cell.</summary>
/// <param name="Foe">It may have fallen.</param>
/// <param name="Look">Where its picture was.</param>
/// <param name="At">The real time at which it left.</param>
readonly record struct GoneFoe(Ref<Enemy> Foe, Grid Cell, Area Look, double At)
{
    public bool HasFallen => Foe.Now is not { IsDie: false };
}
