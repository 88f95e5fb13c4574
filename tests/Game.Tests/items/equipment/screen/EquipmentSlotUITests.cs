/*
 * Tests the cell by itself: a driver starts a scene, a cell is made from its template or opened by
 * the driver, set up in one of its uses, and its parts are read. Each test has a driver of its own
 * and disposes of it, so nothing carries over between them. Item fetches the equipment to show,
 * and Look writes the parts of a cell as one string, so that two cells can be compared whole.
 */
using Engine;
using Xunit;
using static EquipmentGame;

/// <summary>The cell in which all screens show equipment.</summary>
public sealed class EquipmentSlotUITests
{
    /// <summary>A count, a lock or a pale picture of one use must not be seen in the next.</summary>
    [Fact]
    public void A_cell_shows_nothing_of_what_it_has_shown_before()
    {
        using var driver = GameDriver.Start("ground");
        EquipmentItem ring = Item(driver, LegendRuby),
            pearl = Item(driver, Pearl);
        EquipmentInstance worn = new(ring),
            kept = new(pearl);
        // Makes the second piece differ from the first by its lock, one of the things a later use
        // could leave behind.
        kept.SetProtected(true);
        (string Name, Action<EquipmentSlotUI> Set)[] uses =
        [
            ("piece", slot => slot.Setup(worn, static _ => { })),
            ("protected", slot => slot.Setup(kept, null)),
            ("empty", static slot => slot.SetEmpty()),
            ("empty to press", static slot => slot.SetEmpty(true, static _ => { })),
            ("item", slot => slot.Setup(pearl, ItemRarity.Rare, 12_345)),
            ("icon", slot => slot.SetStaticIcon(ring.itemIcon)),
            ("preview", slot => slot.SetupPreview(worn, isMergeContext: true)),
            ("result", slot => slot.SetupResult(ring.itemIcon, ItemRarity.Mythic, 3, isMergeContext: false)),
            ("guide", slot => slot.SetupMergeGuidePreview(ring.itemIcon, ItemRarity.Unique, 2, isMergeContext: true)),
        ];
        // This one cell goes through all rounds: nine uses before nine uses make 81 pairs, each
        // use also following itself. Whatever is not cleared stays on it and shows up in a later
        // comparison.
        EquipmentSlotUI used = driver.Content.Get<Template>("equipment-slot").Copy().Get<EquipmentSlotUI>();
        foreach ((string before, Action<EquipmentSlotUI> first) in uses)
        foreach ((string after, Action<EquipmentSlotUI> then) in uses)
        {
            first(used);
            // Adds what the setups do not bring by themselves: dimming, highlight, level, dot and
            // a running effect. The use that follows has to clear all of it.
            used.SetDimmed(true);
            used.SetHighlight(true);
            used.SetSlotEnforceChrome(7, showUpgradeAlert: true);
            used.SetNewItemPinVisible(true);
            used.PlayCombineSuccessFx(ItemRarity.Rare);
            then(used);
            // A new cell that has seen nothing but the second use gives the expected look, so no
            // list of expected values has to be kept here.
            EquipmentSlotUI fresh = driver.Content.Get<Template>("equipment-slot").Copy().Get<EquipmentSlotUI>();
            then(fresh);
            // The names of both uses stand in the text, so a failure tells which change left
            // something behind.
            Assert.Equal($"{before} to {after}: {Look(fresh)}", $"{before} to {after}: {Look(used)}");
            fresh.Object.Destroy();
        }
    }

    [Theory]
    [InlineData(ItemRarity.Common, false, 0)]
    [InlineData(ItemRarity.Rare, true, 4)]
    [InlineData(ItemRarity.Unique, false, 5)]
    [InlineData(ItemRarity.Legend, true, 6)]
    [InlineData(ItemRarity.Mythic, false, 6)]
    [InlineData(ItemRarity.Mythic, true, 0)]
    public void A_rare_piece_shines(ItemRarity rarity, bool isMerging, int light)
    {
        using var driver = GameDriver.Start("dim");
        EquipmentSlotUI slot = driver.Open<EquipmentSlotUI>();
        // The rarity given here replaces the Ruby's own, so one item serves for all cases.
        slot.SetupPreview(new(Item(driver, Ruby), rarity, 0), isMerging);
        // A light of 0 makes all three comparisons false, so no effect may be on. Any other number
        // allows just the one effect that carries it.
        Assert.Equal((light == 4, light == 5, light == 6), (slot.fxTier4.IsOn, slot.fxTier5.IsOn, slot.fxTier6.IsOn));
    }

    [Theory, InlineData(Ruby, "icons/ring-ruby", 0), InlineData((int)ItemIDType.Chocolate, null, 1)]
    public void A_layout_can_name_what_a_cell_shows(int item, string? icon, int warnings)
    {
        using var driver = GameDriver.Start("dim");
        SceneObject made = driver.Content.Get<Template>("equipment-slot").Copy();
        // The cell is switched off while the id is set, so that it meets the id when it is
        // switched on.
        made.IsOn = false;
        EquipmentSlotUI slot = made.Get<EquipmentSlotUI>();
        slot.previewEquipmentItemId = item;
        made.IsOn = true;
        // Off and on once more: the chocolate, which is no equipment, must still have given one
        // warning and not two.
        made.IsOn = false;
        made.IsOn = true;
        Assert.Equal(
            (icon, warnings),
            (
                slot.Equipment?.Data.itemIcon.Name,
                driver.Log.Warnings.Count(static line =>
                    line.Contains("previewEquipmentItemId", StringComparison.Ordinal)
                )
            )
        );
    }

    [Fact]
    public void A_short_press_chooses_the_piece_and_a_long_one_opens_its_details()
    {
        using var driver = GameDriver.Start("ground");
        // Put under the popup canvas so that it has a place on the screen where it can be tapped.
        EquipmentSlotUI slot = driver
            .Content.Get<Template>("equipment-slot")
            .Copy(driver.Find<PopupCanvasManager>().safeAreaGroup.Object)
            .Get<EquipmentSlotUI>();
        int chosen = 0;
        slot.Setup(new(Item(driver, Ruby)), _ => chosen++);
        slot.SetNewItemPinVisible(true);
        // The line between a press and a hold lies between 0.4 and 0.6 seconds. The dot stays, so
        // taking it away is left to whoever uses the cell.
        driver.Tap(driver.PlaceOf(slot), 0.4f);
        Assert.Equal((1, false, true), (chosen, Popups.Get<ItemInfoPopup>().IsOpen, slot.pinObject.IsOn));
        driver.Tap(driver.PlaceOf(slot), 0.6f);
        // The count is still 1: a hold must not also choose the piece when the finger is lifted.
        Assert.Equal((1, true), (chosen, Popups.Get<ItemInfoPopup>().IsOpen));
        Popups.Get<ItemInfoPopup>().Close();
        // The details have to be gone before the cell is clicked again. The click then shows that
        // an earlier hold does not block the next press.
        driver.Run(0.5f);
        driver.Click(slot);
        Assert.Equal(2, chosen);
    }

    /// <summary>
    /// The cast throws for an id that belongs to another kind of item, so a wrong id ends the test
    /// here and not in a confusing comparison.
    /// </summary>
    static EquipmentItem Item(GameDriver driver, int id) =>
        (EquipmentItem)driver.Find<DataManager>().ItemDB.GetItemByID(id);

    /// <summary>
    /// Goes through the components in the order of the tree, which is the same for two copies of
    /// one template. A component of a kind not named in the switch gives an empty text and is
    /// dropped, so a new kind of visible part has to be added here or its leftovers go unnoticed.
    /// </summary>
    static string Look(EquipmentSlotUI slot)
    {
        var parts = new List<Component>();
        slot.Object.GetAllInChildren(parts);
        return string.Join(
            ' ',
            parts
                .Select(static part =>
                    part switch
                    {
                        Image image => $"{part.Object.Name}:{image.picture?.Name}{image.tint}{image.grey}{image.flash}"
                            + $"{part.Object.LocalAngle}",
                        Text text => $"{part.Object.Name}:{text.Value}",
                        Group group => $"{group.alpha}{group.isLocked}{group.letsThrough}",
                        Button button => $"{button.isPressable}{button.holdSeconds}",
                        _ => "",
                    }
                )
                .Where(static look => look.Length > 0)
        );
    }
}
