using System.Numerics;

/// <summary>
/// The parts of an attack that is put together in play. An <see cref="AreaDamageController"/> stores them for others to
/// read.
/// </summary>
public struct AttackRecipe()
{
    public float baseDamageMultiplier;

    /// <summary>In cells.</summary>
    public Vector2 spawnOffset;
    public VisualData visualData;
    public BehaviorData behaviorData;
    public ColliderData colliderData;
    public List<EffectInfo> onHitEffects = [],
        onEndEffects = [];
}

/// <summary>What carries such an attack, and for how many seconds.</summary>
public struct BehaviorData
{
    public BaseBehaviorModule? module;
    public float behariourDuration;
}
