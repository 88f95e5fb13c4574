using Engine;

/// <summary>What Hazel has sold for this run: each stat that was raised, with its level and what that gives.</summary>
public sealed class KarmaShopBuffLayoutHud : Component
{
    /// <summary>With more stats than this there is no room to say what each gives.</summary>
    const int MostWithEffect = 3;

    readonly List<LevelSlot> _slots = [];

    protected override void Created() => Object.GetAllInChildren(_slots, alsoInactive: true);

    protected override void Enabled()
    {
        KarmaManager karma = KarmaManager.Instance;
        karma.OnPermanentKarmaChanged += Refresh;
        karma.OnShopStateChanged += Refresh;
        EventManager.Instance.OnPlayerSpawned += HeroCame;
        EventManager.Instance.OnStatsRecalculated += StatsChanged;
        Game.Of<Texts>().Changed += Refresh;
        Refresh();
    }

    protected override void Disabled()
    {
        KarmaManager karma = KarmaManager.Instance;
        karma.OnPermanentKarmaChanged -= Refresh;
        karma.OnShopStateChanged -= Refresh;
        EventManager.Instance.OnPlayerSpawned -= HeroCame;
        EventManager.Instance.OnStatsRecalculated -= StatsChanged;
        Game.Of<Texts>().Changed -= Refresh;
    }

    void HeroCame(Player hero) => Refresh();

    /// <summary>The hero may put his gear on after he has come, and points depend on it.</summary>
    void StatsChanged()
    {
        if (_slots.Exists(static slot => slot.Object.IsOn))
            Refresh();
    }

    void Refresh()
    {
        KarmaManager karma = KarmaManager.Instance;
        bool areFew = _slots.Count(slot => karma.GetShopPermanentLevel(slot.statType) > 0) <= MostWithEffect;
        foreach (LevelSlot slot in _slots)
        {
            int level = karma.GetShopPermanentLevel(slot.statType);
            slot.Object.IsOn = level > 0;
            slot.valueText.Value = $"{level}";
            // Players took a level alone, beside a heart, for a spare life.
            slot.effectText.Object.IsOn = areFew;
            if (karma.SoldStat(slot.statType) is { } sold)
                slot.effectText.Value = EffectOf(sold, level);
        }
    }

    /// <summary>In points or percent, as Hazel has promised it.</summary>
    static string EffectOf(StatShopEntry sold, int level)
    {
        float value = sold.ValueAt(level);
        // He has them already.
        return BoughtLevels.PointsOf(sold.type, -value) is { } lost
            ? $"{-lost:+0;-0}"
            : $"{sold.PercentOf(value):+0;-0}{Texts.Percent}";
    }

    /// <summary>One stat. It is seen only when it was raised.</summary>
    public sealed class LevelSlot : Component
    {
        public KarmaShopStatType statType;
        public required Text valueText,
            effectText;
    }
}
