using Engine;

/// <summary>An item that is eaten, drunk or put on where it is found.</summary>
public sealed class ConsumableItem : Item
{
    public required ConsumableEffectType effectType;

    /// <summary>In percent of the maximum health.</summary>
    public int amount;

    float Part => amount * 0.01f;

    /// <summary>
    /// Whether the item is food that would be wasted now, at least in part: the hero lacks less health than it gives,
    /// or can't be healed.
    /// </summary>
    public static bool IsWasted(Item? item) =>
        item is ConsumableItem { effectType: ConsumableEffectType.Heal } food
        && GameManager.Instance.ActivePlayer is { HealthSystem: var health } hero
        && (health.MostHp - health.CurrentHp < food.GetScaledAmount(health) || IsHealingBlocked(hero));

    /// <summary>Whether food would give that hero nothing at all.</summary>
    public static bool HealsNothing(Player hero) =>
        hero.HealthSystem.CurrentHp >= hero.HealthSystem.MostHp || IsHealingBlocked(hero);

    /// <summary>
    /// Whether that hero walks over the item and leaves it where it lies: it would give him nothing now. But with a
    /// blessing that grows by meals he eats it.
    /// </summary>
    public static bool IsLeftBy(Player hero, Item? item) =>
        item is ConsumableItem { effectType: ConsumableEffectType.Heal }
        && HealsNothing(hero)
        && EventManager.Instance.OnConsumableItemAcquired is null;

    /// <summary>Tells the player why the food gives his hero nothing.</summary>
    /// <param name="isEaten">It is too late to save it.</param>
    public static void TellHealsNothing(Player hero, bool isEaten = false) =>
        InGameMessageManager.Instance.ShowLocalizedMessage(
            IsHealingBlocked(hero) ? "UI_No_Healing"
                : isEaten ? "UI_Was_Healthy"
                : "UI_Full_Health",
            hero.Object,
            InGameMessageManager.Warning,
            FirstFind.FromHead
        );

    public static void Heal(Character character, int health)
    {
        if (!IsHealingBlocked(character as Player))
            ObjectPoolManager.Instance.Get<Effect>(
                (int)PlayerEffectType.Heal,
                character.Object.Position,
                category: EffectCategory.Player
            );
        character.HealthSystem.Heal(health);
    }

    /// <summary>The text that says why the item would give that hero nothing now; null if it gives something.</summary>
    public string? WhyUseless(Player hero) =>
        !IsLeftBy(hero, this) ? null
        : IsHealingBlocked(hero) ? "UI_No_Healing"
        : "UI_Was_Healthy";

    /// <summary>A sign and how much the item gives, as the shop shows it. For food also the hero's health.</summary>
    public string Foresee(Player hero) =>
        effectType switch
        {
            ConsumableEffectType.Heal => $"<sprite=icons/{(IsHealingBlocked(hero) ? "no-healing" : "heart")}> "
                + $"{hero.HealthSystem.CurrentHp}/{hero.HealthSystem.MostHp}  "
                + $"+{(HealsNothing(hero) ? 0 : amount)}{Texts.Percent}",
            ConsumableEffectType.RestoreShield => $"<sprite=icons/shield> +{amount}{Texts.Percent}",
            _ => $"<sprite=icons/heart> +{amount}{Texts.Percent}",
        };

    protected override void Take(Pickup found)
    {
        // Shown first, since it matters more than the name of the item, which isn't shown together with another
        // message.
        if (effectType == ConsumableEffectType.Heal && found.By is Player hero && HealsNothing(hero))
            TellHealsNothing(hero, isEaten: true);
        base.Take(found);
        if (amount < 1)
            return;
        for (int i = found.Times; i > 0; i--)
        {
            Use(found.By);
            EventManager.Instance.OnConsumableItemAcquired?.Invoke(effectType);
        }
    }

    static bool IsHealingBlocked(Player? hero) =>
        KarmaNegativeRuntimeState.IsActive(hero, KarmaNegativeFlag.BlockHealing);

    void Use(Character character)
    {
        HealthSystem health = character.HealthSystem;
        switch (effectType)
        {
            case ConsumableEffectType.Heal:
                Heal(character, GetScaledAmount(health));
                break;
            case ConsumableEffectType.RestoreShield:
                health.RestoreShield(GetScaledAmount(health));
                break;
            case ConsumableEffectType.IncreaseMaxHealth:
                int before = health.MaxHp;
                Strengthen(character);
                // This comes on top of the health that a higher maximum brings by itself.
                if (health.MaxHp > before)
                    health.Heal(health.MaxHp - before);
                break;
        }
    }

    int GetScaledAmount(HealthSystem health) => health.GetAmountFromMaxHpPercent(Part);

    void Strengthen(Character character)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (character is Player hero)
        {
            save.AddConsumableMaxHpBonusPercent(Part);
            save.ReapplyConsumableMaxHpBonus(hero);
        }
        else
        {
            character.AttributeSystem.AddModifier(
                StatType.Hp,
                new(Part, ModifierType.Percent, new object(), StatModifierLayer.Run)
            );
            character.AttributeSystem.ForceRecalculate();
        }
    }
}
