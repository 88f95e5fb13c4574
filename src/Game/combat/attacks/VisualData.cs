using System.Numerics;
using Engine;

/// <summary>What is seen of an attack: the warning, what flies, and where it lands.</summary>
public struct VisualData
{
    /// <summary>Shows where the attack is about to land.</summary>
    public Template? preparingEffectPrefab;
    public bool scalePrepareEffectWithColliderRange;

    // These dress the executor that carries the attack through the world.
    public Picture? moduleSprite;
    public float moduleRotationSpeed;
    public Template? moduleVisualPrefab;
    public AnimatorMachine? animatorController;

    public Template? attackEffectPrefab;
    public bool scaleEffectWithColliderRange;
    public Template? despawnEffectPrefab;
    public bool scaleDespawnEffectWithColliderRange;

    public bool disableModuleVisualHeightOffset;

    /// <summary>0 and 1 change nothing.</summary>
    public Vector2 childTransformScaleOverride;

    /// <summary>0 and 1 change nothing.</summary>
    public Vector2 moduleColliderScaleOverride;
    public bool useShadow;

    /// <summary>The area's range for which the effects were drawn; 0 for effects that don't scale with it.</summary>
    public float baseColliderRange;

    /// <summary>Chooses where the effects appear, if that isn't where the attack hits.</summary>
    public BaseTargetingModule? visualTargetingModule;
    public bool rotateAttackEffectWithCasterDirection;
    public bool rotatePrepareEffectWithCasterDirection;
}
