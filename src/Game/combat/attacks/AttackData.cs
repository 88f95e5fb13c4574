using Audio.SFX;
using Engine;

/// <summary>
/// One attack: how often it comes, how hard it hits, how it looks, whom it finds and what carries it there. Shared by
/// all who use it, so nothing of one use is kept here.
/// </summary>
[Folder("attacks")]
public sealed class AttackData : ContentRecord
{
    /// <summary>Seconds from one use to the next.</summary>
    public float cooldown;
    public bool skipInitialCooldown;

    /// <summary>Times the attack stat of its owner.</summary>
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

    /// <summary>Heard wherever a hero hits somebody with it.</summary>
    public SfxId? hitSound;

    /// <summary>The ticks of conditions count as damage over time.</summary>
    public bool applyDebuffDotDamageMultiplier;

    /// <summary>Never critical: attacks that critical hits bring would bring themselves for ever.</summary>
    public bool neverCritical;
    public bool suppressProjectilePierce;
    public bool suppressProjectileDuplicate;
    public AttackSynergyTag synergyTags;

    /// <summary>From where an enemy thinks of using it.</summary>
    public List<RangeModule> attackRanges = [];
    public AIMovementType movementType;
    public bool excludeFromPossibleAttack;

    public VisualData visualData;
    public ColliderData colliderData;

    /// <summary>Chooses the targets. Without it the attack hits only those whom its user names.</summary>
    public BaseTargetingModule? targetingModule;

    /// <summary>Carries the attack through the world. Without it the attack hits at once.</summary>
    public BaseBehaviorModule? behaviorModule;
    public float behaviorDuration;
    public float behaviorSpeed;

    /// <summary>The part of its damage that a finisher lacks on its way back.</summary>
    public float returnPenalty = 0.5f;

    public List<EffectInfo> onStartEffects = [];
    public List<EffectInfo> onHitEffects = [];
    public List<EffectInfo> onEndEffects = [];
    public List<ComboStep> comboSteps = [];

    /// <summary>Projectiles don't touch somebody who has dug himself in.</summary>
    public bool FliesOver(SceneObject body) =>
        synergyTags.HasFlag(AttackSynergyTag.Projectile)
        && body.GetInParents<ConditionHandler>()?.HasStatus(StatusType.Burrow) == true;

    /// <summary>The first attack, but played over the area of the second. The caller keeps it.</summary>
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

/// <summary>Another attack that comes with a later blow of the same action.</summary>
public sealed class ComboStep
{
    /// <summary>The number of the blow, from 1.</summary>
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
