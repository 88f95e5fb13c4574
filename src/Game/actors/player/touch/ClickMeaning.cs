using System.Numerics;
using Engine;

/// <summary>What a click means.</summary>
/// <param name="Goal">The cell to which the hero walks, or whose thing, wall or foe he uses or strikes.</param>
/// <param name="Foe">The foe that he strikes instead, who may have fallen by now; null for none.</param>
/// <param name="ChargeAim">The way from the hero in which he charges if the press is held.</param>
readonly record struct ClickMeaning(Grid Goal, Ref<Enemy>? Foe, Vector2 ChargeAim);
