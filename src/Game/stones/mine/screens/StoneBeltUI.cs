/*
 * Mirrors the loot of the current floor, whose state HiddenMineLocalState owns. While enabled it
 * listens to three events, and it draws everything once on enabling, because changes made while it
 * was disabled weren't heard. ShowLoot sets the amounts and hides empty slots, Pop makes a slot
 * swell for a moment, and ShowWayDown decides when the button is seen. A press on that button runs
 * GoDown, which asks the state to advance before the game reloads the floor.
 */
using System.Collections;
using Engine;

/// <summary>
/// Seen while the player digs in the hidden mine: what this floor has brought, and then the way down.
/// </summary>
public sealed class StoneBeltUI : Component
{
    const float ClearButtonShowDelaySeconds = 1,
        LootSlotPopScale = 1.2f,
        LootSlotPopUpDurationSeconds = 0.15f,
        LootSlotPopDownDurationSeconds = 0.12f;

    public required Text grindstoneText,
        stoneShardText,
        stoneText;

    /// <summary>Each slot is seen once there is something in it.</summary>
    public required Box grindstone,
        stoneShard,
        stone;
    public required Image stoneTier,
        stoneIcon;

    /// <summary>By rarity.</summary>
    public required Picture[] tiers;

    /// <summary>Leads to the next floor.</summary>
    public required Button clearButton;

    Routine? _reveal;

    protected override void Created() => clearButton.Clicked += GoDown;

    protected override void Enabled()
    {
        HiddenMineLocalState.OnStoneObtainedThisFloorChanged += ShowWayDown;
        HiddenMineLocalState.OnFloorLootChanged += ShowLoot;
        HiddenMineLocalState.OnFloorLootAdded += Pop;
        ShowWayDown();
        ShowLoot();
    }

    protected override void Disabled()
    {
        HiddenMineLocalState.OnStoneObtainedThisFloorChanged -= ShowWayDown;
        HiddenMineLocalState.OnFloorLootChanged -= ShowLoot;
        HiddenMineLocalState.OnFloorLootAdded -= Pop;
        // Ends a swelling under way, so that no slot is still enlarged when the belt is enabled
        // again.
        foreach (Box slot in (ReadOnlySpan<Box>)[grindstone, stoneShard, stone])
            Rest(slot);
    }

    /// <summary>
    /// Stops an earlier wait first, or it could switch the button on after the state has changed.
    /// The button then follows StoneObtainedThisFloor at once, unless ConsumeClearButtonRevealDelay
    /// returns true: in that case it is hidden again and comes back after 1 second of real time.
    /// </summary>
    void ShowWayDown()
    {
        _reveal?.Stop();
        clearButton.Object.IsOn = HiddenMineLocalState.StoneObtainedThisFloor;
        if (!HiddenMineLocalState.ConsumeClearButtonRevealDelay())
            return;
        // First the found stone shows itself.
        clearButton.Object.IsOn = false;
        _reveal = Run(Co_Reveal());
    }

    IEnumerator Co_Reveal()
    {
        yield return Wait.RealSeconds(ClearButtonShowDelaySeconds);
        clearButton.Object.IsOn = true;
    }

    void ShowLoot()
    {
        Show(grindstone, grindstoneText, HiddenMineLocalState.GrindstoneGainedThisFloor);
        Show(stoneShard, stoneShardText, HiddenMineLocalState.StoneShardGainedThisFloor);
        Show(stone, stoneText, HiddenMineLocalState.StoneGainedThisFloor);
        // If no item is found for the identifier, both pictures stay as they were; whether the
        // slot is seen depends on the amount alone.
        if (StoneManager.ResolveStoneItem(HiddenMineLocalState.StoneItemIdThisFloor) is { } found)
        {
            stoneTier.picture = tiers[(int)found.displayRarity];
            stoneIcon.picture = found.itemIcon;
        }
    }

    void Show(Box slot, Text count, int amount)
    {
        count.Value = AnimatedCurrencyDisplay.FormatCount(amount);
        if (amount < 1)
            Rest(slot);
        slot.Object.IsOn = amount > 0;
    }

    void Pop(HiddenMineFloorLootType type)
    {
        Box slot = type switch
        {
            HiddenMineFloorLootType.Grindstone => grindstone,
            HiddenMineFloorLootType.StoneShard => stoneShard,
            _ => stone,
        };
        // A second find within the 0.27 seconds of a swelling starts anew from scale 1, instead of
        // two sequences setting the same scale.
        Rest(slot);
        Game.Tweens.Sequence(slot)
            .Append(slot.Object.ScaleTo(LootSlotPopScale, LootSlotPopUpDurationSeconds).With(Ease.OutBack))
            .Append(slot.Object.ScaleTo(1, LootSlotPopDownDurationSeconds).With(Ease.InOutSine))
            .InRealTime();
    }

    void Rest(Box slot)
    {
        Game.Tweens.Kill(slot);
        slot.Object.LocalScale = new(1);
    }

    /// <summary>Does nothing while rooms change: a floor that is done can't be dug again.</summary>
    void GoDown()
    {
        GameManager game = GameManager.Instance;
        if (game.onTransition)
            return;
        // Comes before the advance, so the pending loot reports are flushed while this floor is
        // still the current one.
        CurrencyItem.FlushPendingHiddenMineFloorLootReports();
        if (HiddenMineLocalState.TryClearFloorAndAdvance())
            game.RequestReloadHiddenMineFloor();
    }
}
