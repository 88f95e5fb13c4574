using Engine;

/// <summary>Shows the selected stone: what it gives, and how much stronger the hero becomes with it.</summary>
public sealed class StoneInHand : Component
{
    public required Text nameText;
    public required LargeStone chosen;
    public required StoneMainStats stats;

    /// <summary>
    /// The stone that would have to leave its socket for this one. <see cref="gain"/> says how the hero's power would
    /// change.
    /// </summary>
    public required Image replaced;
    public required Text gain;
    public Color worse = Color.Parse("#ff9a8a");
    public required StoneSubOptionRowUI[] rows;

    /// <summary>Names the price of a roll.</summary>
    public required Text refineText;

    static StoneManager Stones => StoneManager.Instance;

    /// <param name="slot">The socket that the stone would go into; null for one that is set.</param>
    public void Show(StoneInstance stone, int? slot)
    {
        nameText.WriteBy(() => StoneWords.Of(stone.Data));
        chosen.Show(stone.CurrentRarity);
        stats.Show(stone.Data);
        ShowGain(stone, slot);
        int locks = Enumerable.Range(0, stone.SubOptions.Count).Count(stone.GetOptionLock),
            cost = StoneRerollCostTable.GetCost(stone.CurrentRarity, locks);
        refineText.Show("stone.refine_for", cost < 1 ? "-" : cost);
        ShowRows(stone);
    }

    void ShowGain(StoneInstance stone, int? slot)
    {
        StoneInstance? instead = slot is { } socket ? Stones.GetEquipped(socket) : null;
        replaced.Object.IsOn = instead is not null;
        replaced.picture = instead?.Data.itemIcon;
        AttributeSystem? hero = slot is not null ? GameManager.Instance.ActivePlayer?.AttributeSystem : null;
        gain.Object.IsOn = hero is not null;
        if (hero is null)
            return;
        int more = Stones.GainOf(hero, stone, instead);
        gain.Value = CombatPowerDisplayFormat.FormatChange(more);
        gain.color = more < 0 ? worse : null;
    }

    /// <summary>The first row without an option shows how far the stone is from getting it.</summary>
    void ShowRows(StoneInstance stone)
    {
        int next = StonePromoteProgress.GetPromoteSliderSlotIndex(stone),
            threshold = StonePromoteProgress.GetRerollThreshold(stone.CurrentRarity);
        for (int row = 0; row < rows.Length; row++)
            if (row < stone.SubOptions.Count)
                rows[row].BindFilled(stone.SubOptions[row], enableOptionLock: false);
            else if (row == next)
                rows[row].BindPromoteProgress(stone.RerollCount, threshold);
            else
                rows[row].BindLocked();
    }
}
