using Audio.SFX;
using Engine;

/// <summary>The one way in for all damage.</summary>
public partial class HealthSystem
{
    int _runningHits;

    // Damage from inside a hit can kill before the hit itself looks whether it has. A hero whose revival is waiting
    // isn't flagged as dead, so a second death would end the run.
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

    /// <summary>Asked how much the shield loses by the damage that it takes. The last answer counts.</summary>
    public event Func<int, int>? OnShieldTakingDamage;

    /// <summary>The last hit that nobody refused, also a blocked one.</summary>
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

    /// <summary>Called by curses that strike from inside a hit. That hit asks for death at its end.</summary>
    public void LoseHealthFromKarmaDuringDamage(int amount)
    {
        if (amount <= 0 || CurrentHp < 1)
            return;
        if (_raidPool is { } pool)
            ApplyExtendedBossDamage(pool, amount);
        else
            LoseHealth(amount, least: 0);
    }

    /// <summary>As <see cref="LoseHealthFromKarmaDuringDamage"/>, with all that is left.</summary>
    public void MarkLethalDuringDamage()
    {
        SetExtendedBossLethal();
        BingoClampedHp = CurrentHp = CurrentShield = 0;
        TellHealth(0, 0);
        TellShield();
    }

    /// <summary>Nothing can save it.</summary>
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
            NotifyBlocked(info);
            return default;
        }

        int amount = Times(info.DamageAmount, Owner.GetIncomingDamageMultiplier(info), leastDifference: 0.0001f);
        OnIncomingDamagePreShield?.Invoke(info);
        amount = Times(amount, DebuffMultiplierOf(attacker), leastDifference: 0.000001f);
        amount = Math.Max(0, Owner.GetFinalIncomingDamage(amount, info));

        int absorbed = Math.Min(amount, CurrentShield);
        int shieldLoss = absorbed < 1 ? 0 : Math.Clamp(OnShieldTakingDamage?.Invoke(absorbed) ?? absorbed, 0, absorbed);
        if (shieldLoss > 0)
        {
            CurrentShield -= shieldLoss;
            TellShield();
        }
        int toHealth = amount - absorbed;
        info.DamageToShield = shieldLoss;
        info.IntendedDamageToHealth = toHealth;
        info.DamageToHealth =
            toHealth < 1 ? 0
            : _raidPool is { } pool ? ApplyExtendedBossDamage(pool, toHealth)
            : LoseHealthToHit(toHealth);
        if (info.DamageToHealth > 0 || shieldLoss > 0)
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

    /// <summary>What the attacker adds against those who suffer from something.</summary>
    float DebuffMultiplierOf(SceneObject? attacker)
    {
        if (!Owner.ConditionHandler.HasAnyStatus())
            return 1;
        if (attacker?.Get<Character>()?.AttributeSystem is not { } stats)
            return 1;
        return stats.DebuffDamageMultiplier
            + (Owner.ConditionHandler.HasStatus(StatusType.Frostbite) ? stats.FrostbiteTargetDamageBonus : 0);
    }

    /// <summary>Nobody dies while learning to play.</summary>
    int LoseHealthToHit(int amount)
    {
        TutorialManager lessons = TutorialManager.Instance;
        if (Owner is not Player hero || !lessons.IsTutorialActive)
            return LoseHealth(amount, least: 0);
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

    static int Times(int amount, float factor, float leastDifference) =>
        Math.Abs(factor - 1) <= leastDifference ? amount : Math.Max(0, (int)MathF.Round(factor * amount));

    sealed class AllHits
    {
        public Action<HealthSystem, DamageInfo>? Applied;
    }
}
