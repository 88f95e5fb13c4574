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
        CounterOn(goldText).SetValueInstant(items.Gold);
        CounterOn(keyText).SetValueInstant(items.Keys);
        CounterOn(pickaxeText).SetValueInstant(items.Pickaxes);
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
        if (GameManager.Instance.onTransition)
            CounterOn(text).SetValueInstant(amount);
        else
            CounterOn(text).AnimateTo(amount);
    }

    static AnimatedCurrencyDisplay CounterOn(Text text) =>
        text.Object.Get<AnimatedCurrencyDisplay>() ?? text.Object.Add(new AnimatedCurrencyDisplay());
}
