using Audio.SFX;
using Engine;

/// <summary>How a character takes damage, and dies of it.</summary>
public partial class HealthSystem
{
    int _runningHits;

    // A listener may deal damage while a hit is still running, and kill before that hit asks whether it has killed.
    // This keeps the same hit from killing twice. A hero who may still be revived isn't flagged as dead, so a second
    // death would end the run.
    bool _hasHitKilled;

    /// <summary>After every hit on anybody: who was hit, and the hit.</summary>
    public static event Action<HealthSystem, DamageInfo>? OnAnyDamageApplied
    {
        add => Game.Own<AllHits>().Applied += value;
        remove => Game.Own<AllHits>().Applied -= value;
    }

    public event Action<DamageInfo>? OnDamaged,
        OnBlocked;

    /// <summary>Asked one by one; the first that says true drops the hit.</summary>
    public event Func<DamageInfo, bool>? OnBeforeDamageTaken;

    /// <summary>The shield is read after this, so it can still be raised against this very hit.</summary>
    public event Action<DamageInfo>? OnIncomingDamagePreShield;

    /// <summary>All are asked; one that says true has saved the character.</summary>
    public event Func<DamageInfo, bool>? OnFatalDamage;

    /// <summary>
    /// Asked with the damage that the shield takes: how much the shield itself loses by that. The last answer counts.
    /// </summary>
    public event Func<int, int>? OnShieldTakingDamage;

    /// <summary>The last hit that wasn't refused, even if it was blocked.</summary>
    public DamageInfo LastDamageInfo { get; private set; }

    public virtual DamageTaken TakeDamage(DamageInfo info)
    {
        if (CurrentHp < 1 || IsImmortal)
            return default;
        if (info.IsFromTrap && Owner.HasTrapImmunity())
            return default;
        SceneObject? attacker = info.Attacker is { IsAlive: true } living ? living : null;
        if (Faction != Faction.Neutral && attacker?.Get<IAttacker>()?.Faction == Faction)
            return default;
        if (Owner is EnemyBoss or Enemy { IsElite: true } && attacker?.Get<Enemy>() is { IsDisciple: true })
            return default;
        _runningHits++;
        try
        {
            return Take(info, attacker);
        }
        finally
        {
            if (--_runningHits == 0)
                _hasHitKilled = false;
        }
    }

    /// <summary>Lets the player see and hear that a hit was blocked.</summary>
    public void ShowBlock()
    {
        ObjectPoolManager.Instance.Get<Effect>(
            (int)PlayerEffectType.PerfectGuard,
            Object.Position,
            category: EffectCategory.Player
        );
        Sfx.PlayAt(SfxId.Player_Defense, Object.Position);
    }

    /// <summary>Called by effects that block a hit themselves.</summary>
    public void NotifyBlocked(DamageInfo info) => OnBlocked?.Invoke(info);

    /// <summary>
    /// For curses that take health while a hit is running. Whether that kills is decided at the end of the hit.
    /// </summary>
    public void LoseHealthFromKarmaDuringDamage(int amount)
    {
        if (amount <= 0 || CurrentHp < 1)
            return;
        if (_raidPool is { } pool)
            ApplyExtendedBossDamage(pool, amount);
        else
            LoseHealth(amount, least: 0);
    }

    /// <summary>Like <see cref="LoseHealthFromKarmaDuringDamage"/>, but takes all health that is left.</summary>
    public void MarkLethalDuringDamage()
    {
        SetExtendedBossLethal();
        BingoClampedHp = CurrentHp = CurrentShield = 0;
        TellHealth(0, 0);
        TellShield();
    }

    /// <summary>Kills the character at once, without asking <see cref="OnFatalDamage"/>.</summary>
    public void ForceKill()
    {
        MarkLethalDuringDamage();
        Die();
    }

    // The order is a promise to blessings, curses and enemies, which hook into each of its moments.
    DamageTaken Take(DamageInfo info, SceneObject? attacker)
    {
        if (IsRefused(info))
            return default;
        LastDamageInfo = info;
        if (IsBlockedByChance())
        {
            ShowBlock();
            // Many take the number for a part of each blow.
            if (Owner is Player)
                Game.Own<FirstNotes>().TellInFight("damage.blocked");
            NotifyBlocked(info);
            return default;
        }

        int amount = Multiply(info.DamageAmount, Owner.GetIncomingDamageMultiplier(info), leastDifference: 0.0001f);
        OnIncomingDamagePreShield?.Invoke(info);
        amount = Multiply(amount, DebuffMultiplierOf(attacker), leastDifference: 0.000001f);
        amount = Math.Max(0, Owner.GetFinalIncomingDamage(amount, info));

        int absorbed = Math.Min(amount, CurrentShield);
        info.DamageToShield = LoseShieldToHit(absorbed);
        info.IntendedDamageToHealth = amount - absorbed;
        info.DamageToHealth = LoseHealthToHit(amount - absorbed, info.SparesLife);
        if (info.DamageToHealth > 0 || info.DamageToShield > 0)
        {
            OnDamaged?.Invoke(info);
            Game.Own<AllHits>().Applied?.Invoke(this, info);
        }
        if (CurrentHp < 1 && !_hasHitKilled && !TrySaveFrom(info))
            Die();
        return new(info.DamageToHealth, info.DamageToShield);
    }

    bool IsRefused(DamageInfo info)
    {
        foreach (Func<DamageInfo, bool> refuses in Delegate.EnumerateInvocationList(OnBeforeDamageTaken))
            if (refuses(info))
                return true;
        return false;
    }

    /// <summary>All are asked, since each may have something to do.</summary>
    bool TrySaveFrom(DamageInfo fatal)
    {
        bool isSaved = false;
        foreach (Func<DamageInfo, bool> saves in Delegate.EnumerateInvocationList(OnFatalDamage))
            isSaved |= saves(fatal);
        return isSaved;
    }

    bool IsBlockedByChance()
    {
        float chance = _getDefenceChance?.Invoke() ?? 0;
        // Both 15 and 0.15 are 15 %.
        if (chance >= 1)
            chance *= 0.01f;
        return chance > 0 && Game.Of<IChance>().NextDouble() < chance;
    }

    /// <summary>The factor for the damage of an attacker who has bonuses against targets with a condition.</summary>
    float DebuffMultiplierOf(SceneObject? attacker)
    {
        if (!Owner.ConditionHandler.HasAnyStatus())
            return 1;
        if (attacker?.Get<Character>()?.AttributeSystem.Tuning is not { } tuning)
            return 1;
        return tuning.DebuffDamageMultiplier
            + (Owner.ConditionHandler.HasStatus(StatusType.Frostbite) ? tuning.FrostbiteTargetDamageBonus : 0);
    }

    /// <summary>Takes shield for the damage that it has absorbed, and returns how much it took.</summary>
    int LoseShieldToHit(int absorbed)
    {
        if (absorbed < 1)
            return 0;
        int loss = Math.Clamp(OnShieldTakingDamage?.Invoke(absorbed) ?? absorbed, 0, absorbed);
        if (loss < 1)
            return 0;
        CurrentShield -= loss;
        TellShield();
        return loss;
    }

    /// <summary>
    /// Takes health for a hit. In the tutorial the hero always keeps 1, so that nobody dies while learning to play.
    /// </summary>
    int LoseHealthToHit(int amount, bool sparesLife)
    {
        if (amount < 1)
            return 0;
        if (_raidPool is { } pool)
            return ApplyExtendedBossDamage(pool, amount);
        TutorialManager lessons = TutorialManager.Instance;
        if (Owner is not Player hero || !lessons.IsTutorialActive)
            return LoseHealth(amount, least: sparesLife ? 1 : 0);
        if (amount >= CurrentHp)
            lessons.Remarks.TellSpared(hero.Object);
        return LoseHealth(amount, least: 1);
    }

    int LoseHealth(int amount, int least)
    {
        // Asked before the health is read: a maximum that has just grown raises it.
        int most = MaxHp,
            before = CurrentHp,
            left = Math.Max(least, before - amount);
        CurrentHp = left;
        if (left < 1)
            BingoClampedHp = 0;
        // Told last, since a listener may heal at once.
        if (left != before)
            OnHealthChanged?.Invoke(left, before, most);
        return before - left;
    }

    void Die()
    {
        if (Owner.IsDie || _hasHitKilled)
            return;
        _hasHitKilled = _runningHits > 0;
        BingoClampedHp = 0;
        OnDied?.Invoke();
    }

    /// <param name="leastDifference">A factor that is nearer to 1 than this changes nothing.</param>
    static int Multiply(int amount, float factor, float leastDifference) =>
        Math.Abs(factor - 1) <= leastDifference ? amount : Math.Max(0, (int)MathF.Round(factor * amount));

    sealed class AllHits
    {
        public Action<HealthSystem, DamageInfo>? Applied;
    }
}
