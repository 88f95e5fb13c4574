using Engine;

/// <summary>
/// The card of a stat, with the price of its next level on a button. The button of the stat that should be raised next
/// is golden. A stat that can't rise now has a tick instead.
/// </summary>
public sealed class AstraStatCardView : Component
{
    const float RestingAlpha = 0.6f,
        CheerScale = 1.15f,
        CheerSeconds = 0.15f;

    public required Text visualLevelText,
        gain;

    /// <summary>What the next level adds to the hero's power.</summary>
    public required Text power;
    public required Button gold,
        violet;
    public required Box maxCheckObject;

    bool _lacksSeeds;

    public event Action? BuyPressed,
        BuyHeld;

    public bool IsHeldDown => gold.IsHeldDown || violet.IsHeldDown;

    public void Show(AstraStatType stat, int bonus, bool isNext, bool canBuy)
    {
        AstraManager astra = AstraManager.Instance;
        int level = astra.GetLevel(stat),
            price = astra.GetUpgradeCost(stat);
        if (level >= AstraManager.MaxStatLevel)
            visualLevelText.Show("seeds.level_max");
        else
            visualLevelText.Show("seeds.level", level);
        gain.Show("seeds.gain", AnimatedCurrencyDisplay.FormatCompactNumber(bonus));
        bool isResting = !astra.CanLevelUp(stat);
        AttributeSystem? hero = isResting ? null : GameManager.Instance.ActivePlayer?.AttributeSystem;
        power.Object.IsOn = hero is not null;
        if (hero is not null)
            power.Value = CombatPowerDisplayFormat.FormatChange(astra.GainOfLevel(hero, stat));
        maxCheckObject.Object.IsOn = isResting;
        Object.Need<Group>().alpha = isResting ? RestingAlpha : 1;
        // Never golden if the price is too high: the button is grey then, and its dark text couldn't be read.
        // While it is held, the button stays, or the press would be lost with it.
        bool canPay = astra.CanAffordUpgrade(stat),
            isGold = canPay && (IsHeldDown ? gold.IsHeldDown : isNext);
        _lacksSeeds = !canPay;
        gold.Object.IsOn = isGold;
        violet.Object.IsOn = !isResting && !isGold;
        Button shown = isGold ? gold : violet;
        shown.isPressable = canBuy && canPay;
        shown.Object.NeedInChildren<Text>().Show("seeds.price", AnimatedCurrencyDisplay.FormatCompactNumber(price));
    }

    public void Cheer()
    {
        Game.Tweens.Kill(gain.Object);
        gain.Object.LocalScale = new(1);
        gain.Object.ScaleTo(CheerScale, CheerSeconds / 2).Repeat(2, yoyo: true).InRealTime();
    }

    protected override void Created()
    {
        foreach (Button button in (ReadOnlySpan<Button>)[gold, violet])
        {
            button.Authored += () => BuyPressed?.Invoke();
            button.Held += () => BuyHeld?.Invoke();
        }
        // Never golden while seeds are missing.
        violet.Object.Need<LockedPress>().Tell(() => _lacksSeeds ? ItemIDType.StarSeed : null);
    }
}
