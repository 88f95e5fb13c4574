using Engine;

/// <summary>What Hazel has sold for this run: each stat that was raised, with its level.</summary>
public sealed class KarmaShopBuffLayoutHud : Component
{
    readonly List<LevelSlot> _slots = [];

    protected override void Created() => Object.GetAllInChildren(_slots, alsoInactive: true);

    protected override void Enabled()
    {
        KarmaManager karma = KarmaManager.Instance;
        karma.OnPermanentKarmaChanged += Refresh;
        karma.OnShopStateChanged += Refresh;
        Refresh();
    }

    protected override void Disabled()
    {
        KarmaManager karma = KarmaManager.Instance;
        karma.OnPermanentKarmaChanged -= Refresh;
        karma.OnShopStateChanged -= Refresh;
    }

    void Refresh()
    {
        foreach (LevelSlot slot in _slots)
        {
            int level = KarmaManager.Instance.GetShopPermanentLevel(slot.statType);
            slot.Object.IsOn = level > 0;
            slot.valueText.Value = $"{level}";
        }
    }

    /// <summary>One stat. It is seen only when it was raised.</summary>
    public sealed class LevelSlot : Component
    {
        public KarmaShopStatType statType;
        public required Text valueText;
    }
}
