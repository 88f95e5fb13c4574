/// <summary>Healing, shields, and health that is set from a save.</summary>
public partial class HealthSystem
{
    /// <summary>Changes an amount before it counts. Each is given the same one, and the last answer counts.</summary>
    public event Func<int, int>? OnHealing,
        OnShieldRestoring;

    /// <summary>
    /// While it is true, health that rises comes from the save, and listeners don't count it as healing.
    /// </summary>
    public bool IsRestoringSavedVitals { get; private set; }

    /// <summary>Runs the call in which a hero gets back the health of a saved run.</summary>
    public void RestoreSaved(Action restore)
    {
        bool wasRestoring = IsRestoringSavedVitals;
        IsRestoringSavedVitals = true;
        try
        {
            restore();
        }
        finally
        {
            IsRestoringSavedVitals = wasRestoring;
        }
    }

    /// <summary>Heals the character, but never a dead one.</summary>
    public void Heal(int amount)
    {
        if (UsesExtendedBossHealth)
        {
            HealExtendedBoss(amount);
            return;
        }
        if (CurrentHp < 1 || amount < 0)
            return;
        var hero = Owner as Player;
        if (amount > 0 && KarmaNegativeRuntimeState.TryBlockHealing(hero))
            return;
        amount = OnHealing?.Invoke(amount) ?? amount;
        if (amount > 0 && hero is not null)
            amount = AstraManager.Instance.ApplyHealingReceivedBonus(hero, amount);
        // Asked before the health is read: a maximum that has just grown raises it.
        int most = MaxHp;
        CurrentHp = (int)Math.Min((long)CurrentHp + amount, most);
        // Listeners show the whole amount, also the part for which there was no room.
        TellHealth(CurrentHp, CurrentHp - amount);
    }

    /// <summary>A negative amount takes shield away.</summary>
    public void AddShield(int amount)
    {
        if (amount == 0 || CurrentHp < 1)
            return;
        if (amount > 0)
            amount = OnShieldRestoring?.Invoke(amount) ?? amount;
        CurrentShield = (int)Math.Clamp((long)CurrentShield + amount, 0, int.MaxValue);
        TellShield();
    }

    public void RestoreShield(int amount) => AddShield(amount);

    /// <summary>At least 1 for any part above 0.</summary>
    public int GetAmountFromMaxHpPercent(float percent) =>
        UsesExtendedBossHealth ? GetExtendedBossHitAmount(percent, ceil: true)
        : percent > 0 ? (int)MathF.Ceiling(MaxHp * percent)
        : 0;

    /// <param name="bingoClampedHp">Only for saved health: what a lowered maximum had cut off by then.</param>
    public void SetCurrentHealth(float hp, float shield, int? bingoClampedHp = null)
    {
        if (UsesExtendedBossHealth)
        {
            SetCurrentHealth64((long)hp, (int)shield);
            return;
        }
        int before = CurrentHp;
        CurrentHp = (int)Math.Clamp(hp, 0, MaxHp);
        if (before < 1 || CurrentHp < 1)
            BingoClampedHp = 0;
        if (CurrentHp > 0 && bingoClampedHp is { } clamped)
            BingoClampedHp = Math.Max(0, clamped);
        CurrentShield = (int)Math.Max(0, shield);

        if (bingoClampedHp is null)
            Tell();
        else
            RestoreSaved(Tell);
        if (CurrentHp < 1)
            Die();

        void Tell()
        {
            TellHealth(CurrentHp, CurrentHp);
            TellShield();
        }
    }

    public void RestoreFullHealth() => SetCurrentHealth64(MaxHp64, CurrentShield);

    /// <summary>When karma changes how strong an enemy is that lives already.</summary>
    public void SetEnemyKarmaScaledHealth(int scaledHp)
    {
        if (CurrentHp < 1)
            return;
        _previousMaxHp = MaxHp;
        CurrentHp = Math.Clamp(scaledHp, 1, _previousMaxHp);
        TellHealth(CurrentHp, CurrentHp);
    }
}
