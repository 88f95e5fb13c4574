/*
 * Keeps three texts equal to the amounts in ItemManager while enabled: enabling subscribes and
 * writes the current amounts, each later event passes through Show, and disabling unsubscribes.
 */
using Engine;

/// <summary>Gold, keys and pickaxes of the run.</summary>
public sealed class ItemDisplayUI : Component
{
    public required Text goldText,
        keyText,
        pickaxeText;

    protected override void Enabled()
    {
        ItemManager items = ItemManager.Instance;
        items.OnGoldChanged += ShowGold;
        items.OnKeysChanged += ShowKeys;
        items.OnPickaxesChanged += ShowPickaxes;
        // Changes made while this was disabled raised no handler here, so the amounts are read
        // anew. Writing them instantly also gives AnimateTo a value to count the next difference
        // from.
        AnimatedCurrencyDisplay.On(goldText).SetValueInstant(items.Gold);
        AnimatedCurrencyDisplay.On(keyText).SetValueInstant(items.Keys);
        AnimatedCurrencyDisplay.On(pickaxeText).SetValueInstant(items.Pickaxes);
    }

    protected override void Disabled()
    {
        ItemManager items = ItemManager.Instance;
        items.OnGoldChanged -= ShowGold;
        items.OnKeysChanged -= ShowKeys;
        items.OnPickaxesChanged -= ShowPickaxes;
    }

    void ShowGold(int amount) => Show(goldText, amount);

    void ShowKeys(int amount) => Show(keyText, amount);

    void ShowPickaxes(int amount) => Show(pickaxeText, amount);

    static void Show(Text text, int amount)
    {
        // In a transition the new amount simply appears; otherwise going from 120 to 150 swells
        // the number and shows +30 beside it.
        if (GameManager.Instance.onTransition)
            AnimatedCurrencyDisplay.On(text).SetValueInstant(amount);
        else
            AnimatedCurrencyDisplay.On(text).AnimateTo(amount);
    }
}
