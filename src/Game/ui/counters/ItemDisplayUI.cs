using Engine;

/// <summary>Gold, keys and pickaxes of the run.</summary>
public sealed class ItemDisplayUI : Component
{
    public required Text goldText,
        keyText,
        pickaxeText;

    readonly HashSet<Text> _shown = [];

    protected override void Started()
    {
        ItemManager items = ItemManager.Instance;
        items.OnGoldChanged += ShowGold;
        items.OnKeysChanged += ShowKeys;
        items.OnPickaxesChanged += ShowPickaxes;
        ShowGold(items.Gold);
        ShowKeys(items.Keys);
        ShowPickaxes(items.Pickaxes);
    }

    protected override void Destroyed()
    {
        ItemManager items = ItemManager.Instance;
        items.OnGoldChanged -= ShowGold;
        items.OnKeysChanged -= ShowKeys;
        items.OnPickaxesChanged -= ShowPickaxes;
    }

    void ShowGold(int amount) => Show(goldText, amount);

    void ShowKeys(int amount) => Show(keyText, amount);

    void ShowPickaxes(int amount) => Show(pickaxeText, amount);

    void Show(Text text, int amount)
    {
        AnimatedCurrencyDisplay counter = text.Object.Get<AnimatedCurrencyDisplay>()
            ?? text.Object.Add(new AnimatedCurrencyDisplay());
        counter.Suffix = "";
        if (_shown.Add(text) || GameManager.Instance.onTransition)
            counter.SetValueInstant(amount);
        else
            counter.AnimateTo(amount);
    }
}
