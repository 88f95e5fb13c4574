using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>A hero's attacks: which of them counts as what, how long each lasts, and what a pickaxe adds.</summary>
public partial class Player
{
    public AttackData? normalAttack,
        holdAttack;

    protected virtual string SkillAnimID => PlayerAnimID.PlayerSkill;

    public virtual bool IsNormalAttackData(AttackData? data) => data is { isNormalAttack: true };

    public virtual bool IsSkillAttackData(AttackData? data) => data is { isSkillAttack: true };

    public virtual bool IsAttackSpeedAffectedAttack(AttackData? data) => data is { affectedByAttackSpeed: true };

    /// <summary>True for the attack that some heroes hold instead of charging a skill.</summary>
    public virtual bool IsHoldChannelBasicAttack(AttackData? data) => data is not null && GetHoldAttack() == data;

    public virtual AttackData? GetHoldAttack() => holdAttack;

    public virtual bool IsWallBreakEligibleAttackData(AttackData? data) => data == normalAttack;

    /// <summary>Asked for each hit that could break a wall.</summary>
    public virtual bool ShouldApplyDestroyWall(AttackData data, Vector3 hitPoint) => true;

    public override void OnAttackTiming()
    {
        const float LungeCells = 0.25f;
        // Clips are drawn from the side, so they only lunge to the side.
        if (
            Direction is Direction.Up or Direction.Down
            && data.attackDistance <= 1
            && IsNormalAttackData(activeMainAttack)
            && !IsHoldChannelBasicAttack(activeMainAttack)
        )
            Lean(new(0, Direction == Direction.Up ? LungeCells : -LungeCells));
        base.OnAttackTiming();
    }

    public override void OnAttackHit(AttackData attackData, IDamageable? target, DamageInfo damageInfo)
    {
        base.OnAttackHit(attackData, target, damageInfo);
        if (damageInfo.IsPlayerSkillAttack)
            TryPlaySkillHitSound();
        if (attackData.hitSound is { } sound)
            Sfx.PlayAt(sound, new(damageInfo.HitPoint.X, damageInfo.HitPoint.Y));
    }

    /// <summary>True with a pickaxe in the bag, in the campaign and in modes that allow it.</summary>
    public bool CanUsePickaxeWallBreakInCurrentRoom() =>
        ItemManager.Instance.Pickaxes >= 1
        && GameManager.Instance.CurrentRoom?.Type != RoomType.Lobby
        && (GameManager.Instance.Mode?.AllowsPickaxe ?? !StageManager.Instance.IsCurrentStageEvent);

    /// <summary>In the rooms of the camp walls break for free.</summary>
    public bool ShouldAttachDestroyWallModifier(AttackData? attackData) =>
        IsWallBreakEligibleAttackData(attackData)
        && (
            CanUsePickaxeWallBreakInCurrentRoom()
            || GameManager.Instance.CurrentRoom?.Type is RoomType.Lobby or RoomType.KarmaShop
        );

    protected override bool TryUse(AttackData attack)
    {
        if (!base.TryUse(attack))
            return false;
        GameManager.Instance.TryAdvanceCombatRoomFromEntryToActive(IsSkillAttackData(attack) ? "Skill" : "Attack");
        if (ShouldAttachDestroyWallModifier(attack))
            AddForOneUse(attack, this, BonusType.DestroyWall, 0);
        return true;
    }

    protected override float SecondsOf(AttackData attack) =>
        ClipSecondsOf(attack, data.AttackSeconds)
        / (IsAttackSpeedAffectedAttack(attack) ? UsableVelocity(EffectiveAttackVelocity) : 1);

    /// <summary>The clip of the attack ends together with the action.</summary>
    protected override void ShowAttack(AttackData attack, float seconds)
    {
        float clipSeconds = ClipSecondsOf(attack, attackClipLength);
        Animate(CharacterAnimID.AttackSpeed, seconds > 0 ? clipSeconds / seconds : 1);
        if (!attack.useTriggerAnimationParameter)
            RestartAttackAnimationByName(attack.animName);
        PlayAttackSound(attack);
    }

    /// <summary>Plays the clip from its start, even if the same one is still playing.</summary>
    protected void RestartAttackAnimationByName(string? animName)
    {
        if (animName is not ("Attack" or "Attack2" or "Skill"))
            return;
        Animator.Play(animName);
        if (animName == "Skill")
            TryPlaySkillSound();
    }

    protected void PlayAttackSound(AttackData attackData)
    {
        if (
            IsSkillAttackData(attackData)
            && !string.Equals(attackData.animName, "Skill", StringComparison.OrdinalIgnoreCase)
        )
            TryPlaySkillSound();
    }

    /// <summary>The middle of each place that the attack would strike now.</summary>
    protected List<Vector3> PlacesToStrike(AttackData attack)
    {
        var aim = new TargetingContext(Object, Object, GetAttackOriginWorldPosition(), isPoint: true);
        TargetingResult? found = attack.targetingModule?.FindTargets(aim);
        List<Vector3> places = [.. found?.Positions ?? []];
        foreach (GridEntity target in found?.Targets ?? [])
            if (target is { IsAlive: true })
                places.Add(new(target.Object.Position, 0));
        return places;
    }

    /// <param name="usual">For a plain attack without a clip of its own.</param>
    float ClipSecondsOf(AttackData attack, float usual) =>
        attack.useAnimation && ClipOf(attack) is { } own ? own.Length
        : IsSkillAttackData(attack) ? skillClipLength
        : usual;
}
