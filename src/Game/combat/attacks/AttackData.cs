using Audio.SFX;
using Engine;

/// <summary>
/// One attack: how often it comes, how hard it hits, how it looks, whom it targets and how it gets there. Everybody who
/// has the attack shares this record, so nothing about a single use is stored here.
/// </summary>
[Folder("attacks")]
public sealed class AttackData : ContentRecord
{
    /// <summary>Seconds from one use to the next.</summary>
    public float cooldown;
    public bool skipInitialCooldown;

    /// <summary>A multiple of the owner's attack stat.</summary>
    public required float damageRate;

    /// <summary>How long an enemy shows where it will land before it does.</summary>
    public float warningSeconds;

    public bool useAnimation;

    /// <summary>The parameter of the owner's animator that is on while the attack lasts.</summary>
    public string? animName;
    public bool useTriggerAnimationParameter;

    /// <summary>
    /// A clip of the owner's figure. With <see cref="useAnimation"/> its length is that of the attack.
    /// </summary>
    public string? animClip;

    public bool isNormalAttack;
    public bool isSkillAttack;
    public bool affectedByAttackSpeed;
    public bool suppressCameraShakeOnHit;
    public bool suppressWallHitSound;

    /// <summary>Played when a hero hits somebody with it.</summary>
    public SfxId? hitSound;

    /// <summary>Marks the ticks of conditions such as poison, which count as damage over time.</summary>
    public bool applyDebuffDotDamageMultiplier;

    /// <summary>For attacks that critical hits cause: they would cause themselves endlessly.</summary>
    public bool neverCritical;
    public bool suppressProjectilePierce;
    public bool suppressProjectileDuplicate;
    public AttackSynergyTag synergyTags;

    /// <summary>An enemy considers this attack when its target stands within these ranges.</summary>
    public List<RangeModule> attackRanges = [];
    public AIMovementType movementType;
    public bool excludeFromPossibleAttack;

    public VisualData visualData;
    public ColliderData colliderData;

    /// <summary>Chooses the targets. Without it the attack only hits those that its caller names.</summary>
    public BaseTargetingModule? targetingModule;

    /// <summary>Carries the attack through the world. Without it the attack hits at once.</summary>
    public BaseBehaviorModule? behaviorModule;
    public float behaviorDuration;
    public float behaviorSpeed;

    /// <summary>The fraction of its damage that a shadow finisher loses on its way back.</summary>
    public float returnPenalty = 0.5f;

    public List<EffectInfo> onStartEffects = [];
    public List<EffectInfo> onHitEffects = [];
    public List<EffectInfo> onEndEffects = [];
    public List<ComboStep> comboSteps = [];

    /// <summary>Projectiles miss those who have burrowed into the ground.</summary>
    public bool FliesOver(SceneObject body) =>
        synergyTags.HasFlag(AttackSynergyTag.Projectile)
        && body.GetInParents<ConditionHandler>()?.HasStatus(StatusType.Burrow) == true;

    /// <summary>
    /// A copy of the first attack with the area, looks and targeting of the second. The caller stores it.
    /// </summary>
    public static AttackData? CreateKarmaMeleeAoEMerge(AttackData? source, AttackData? areaTemplate)
    {
        if (source is null || areaTemplate is null)
            return null;
        var merged = (AttackData)source.MemberwiseClone();
        merged.Name = source.Name + "_KarmaMeleeAoE_Runtime";
        merged.visualData = areaTemplate.visualData;
        merged.colliderData = areaTemplate.colliderData;
        merged.targetingModule = areaTemplate.targetingModule;
        merged.behaviorModule = areaTemplate.behaviorModule;
        merged.behaviorDuration = areaTemplate.behaviorDuration;
        merged.behaviorSpeed = areaTemplate.behaviorSpeed;
        merged.synergyTags = areaTemplate.synergyTags;
        return merged;
    }
}

/// <summary>Another attack that is added to one of the hits in the animation of this one.</summary>
public sealed class ComboStep
{
    /// <summary>The number of that hit, from 1.</summary>
    public int timingIndex = 1;
    public required AttackData eventAttackData;
}

[Flags]
public enum AttackSynergyTag
{
    None = 0,
    Area = 1,
    Summon = 2,
    Projectile = 4,
}

/// <summary>How an enemy moves when it uses the attack.</summary>
public enum AIMovementType
{
    None = 0,
    Jump = 1,
    Dash = 2,
    AttackThenTeleport = 3,
    TeleportThenAttack = 4,
    AttackThenBackstep = 5,
    BackstepThenAttack = 6,
}
