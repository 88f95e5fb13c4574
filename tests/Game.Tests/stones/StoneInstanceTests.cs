/*
 * Checks the rules that a stone keeps for its options, locks, rolls and promotion, and how its
 * options turn into stat modifiers. StoneInstance holds the state, StonePromoteProgress judges
 * from it whether a promotion is due, StonePromoteSnapshot takes one back, and StoneRerolls
 * compares options. The helpers at the end build stones that differ only in what a test needs.
 */
using Xunit;

public sealed class StoneInstanceTests
{
    [Fact]
    public void Only_an_option_can_be_locked()
    {
        // A stone has five lock places whatever it is given. Of these seven locks only the first
        // two lie on an option, so the rest are dropped.
        StoneInstance stone = Stone(most: 4, options: 2, locks: [true, true, true, false, false, true, true]);
        Assert.Equal("11000", Locks(stone));
        // Six options are cut to the four the item allows, and the fifth lock then finds no
        // option.
        stone.ReplaceSubOptions(Options(6));
        stone.SetOptionLocks([true, true, true, true, true]);
        Assert.Equal((4, "11110"), (stone.SubOptions.Count, Locks(stone)));
        // Asking beyond the last place gives false and doesn't throw.
        Assert.False(stone.GetOptionLock(7));
        // Starts out all true, so that the copy has to clear the places without an option, even
        // the sixth, which lies beyond the lock places.
        bool[] copy = [true, true, true, true, true, true];
        stone.CopyOptionLocksTo(copy);
        Assert.False(copy[4] || copy[5]);
        stone.SetOptionLock(0, false);
        // Setting a lock outside the range is ignored, so only the first lock changes and 11110
        // becomes 01110.
        stone.SetOptionLock(5, true);
        Assert.Equal("01110", Locks(stone));
    }

    [Fact]
    public void A_stone_takes_no_option_beyond_its_last_one()
    {
        StoneInstance stone = Stone(most: 4, options: 4, locks: []);
        // The valid places are 0 to 3: both -1 and 4 are refused with false.
        Assert.False(stone.ReplaceSubOptionAt(-1, default) || stone.ReplaceSubOptionAt(4, default));
        // The new item allows no options, so replacing them leaves an empty list.
        stone.SetData(Item(most: 0));
        stone.ReplaceSubOptions(Options(2));
        Assert.Empty(stone.SubOptions);
    }

    [Fact]
    public void A_stone_without_a_name_gets_one_and_its_rolls_never_count_below_0()
    {
        // The helper passes null as the id, and the stone makes one as long as a GUID's text.
        StoneInstance stone = Stone(most: 4, options: 2, locks: [], rolls: -3);
        Assert.Equal((0, $"{Guid.Empty}".Length), (stone.RerollCount, stone.InstanceID.Length));
        stone.IncrementRerollCount(12);
        // 12 less 20 would be -8 and stops at 0.
        stone.IncrementRerollCount(-20);
        Assert.Equal(0, stone.RerollCount);
    }

    [Fact]
    public void A_promotion_that_is_taken_back_leaves_the_options_unlocked()
    {
        StoneInstance stone = Stone(2, 2, [true], rolls: 12);
        StonePromoteSnapshot before = StonePromoteSnapshot.Of(stone);
        // Promotion adds a third option, starts the rolls again at 0, removes the locks and raises
        // the rarity.
        stone.ApplyPromoteLocal(Item(3), ItemRarity.Unique, default);
        Assert.Equal(
            (3, 0, false, ItemRarity.Unique),
            (stone.SubOptions.Count, stone.RerollCount, stone.GetOptionLock(0), stone.CurrentRarity)
        );
        // Rarity, rolls and number of options come back, but the lock that was set before the
        // promotion does not, so a caller who needs it has to set it again.
        before.Restore(stone);
        Assert.Equal(
            (2, 12, false, ItemRarity.Rare),
            (stone.SubOptions.Count, stone.RerollCount, stone.GetOptionLock(0), stone.CurrentRarity)
        );
    }

    /// <summary>
    /// A Rare stone needs 12 rolls and both options: 11 rolls give 11/12, and 12 rolls with one
    /// option are full progress but not ready. A Unique one at 6 rolls stands at a quarter, so it
    /// needs 24. Uncommon and Mythic can't be promoted, which shows as slot -1 and progress 0.
    /// </summary>
    [Theory]
    [InlineData(ItemRarity.Rare, 12, 2, true, 2, 1)]
    [InlineData(ItemRarity.Rare, 12, 1, false, 1, 1)]
    [InlineData(ItemRarity.Rare, 11, 2, false, 2, 11 / 12f)]
    [InlineData(ItemRarity.Legend, 48, 4, true, 4, 1)]
    [InlineData(ItemRarity.Mythic, 99, 5, false, -1, 0)]
    [InlineData(ItemRarity.Uncommon, 99, 1, false, -1, 0)]
    [InlineData(ItemRarity.Unique, 6, 0, false, 3, 0.25f)]
    public void Enough_rolls_and_all_options_lift_a_stone(
        ItemRarity rarity,
        int rolls,
        int options,
        bool isReady,
        int slot,
        float progress
    )
    {
        var stone = new StoneInstance(Item(3), rarity, "a", Options(options), false, rolls, null);
        // The last value repeats the rule for the slider: it shows only while progress is below 1
        // and there is a slot to show it in.
        Assert.Equal(
            (isReady, slot, progress, !isReady && progress is < 1 && slot >= 0),
            (
                StonePromoteProgress.IsPromoteReady(stone),
                StonePromoteProgress.GetPromoteSliderSlotIndex(stone),
                StonePromoteProgress.GetNormalizedProgress(stone),
                StonePromoteProgress.ShouldShowPromoteProgressSlider(stone)
            )
        );
        // A missing stone is never ready, nor is one asked about with -1, even in the rows where
        // it is ready otherwise.
        Assert.False(StonePromoteProgress.IsPromoteReady(null) || StonePromoteProgress.IsPromoteReady(stone, -1));
    }

    [Fact]
    public void Options_become_modifiers_in_the_units_of_the_game()
    {
        using GameDriver driver = GameDriver.Start("dim");
        // The key can outweigh the declared stat and type. "defence" with -3 becomes 0.03, without
        // its sign and as a fraction. Skill damage turns from Percent into Const. "speed_percent"
        // gives two modifiers, for moving and attacking, though it says Range. A suffix such as "
        // #2" doesn't matter. Karma gain yields no modifier.
        var stone = new StoneInstance(
            Item(5),
            ItemRarity.Mythic,
            "a",
            [
                Option("defence", StatType.DefenceRate, ModifierType.Const, -3),
                Option("other", StatType.DefenceRate, ModifierType.Percent, 0.03f),
                Option("skill_damage_percent", StatType.SkillDamage, ModifierType.Percent, 0.1f),
                Option("speed_percent #2", StatType.Range, ModifierType.Percent, 0.05f),
                Option("karma_gain_percent #1", StatType.Energy, ModifierType.Percent, 0.2f),
                Option("karma_gain_percent", StatType.Energy, ModifierType.Percent, -0.1f),
            ],
            false,
            0,
            null
        );
        List<StatType> stats = [];
        List<StatModifier> modifiers = [];
        stone.CollectSubOptionStatModifiers(stats, modifiers, null);
        Assert.Equal(
            [
                (StatType.DefenceRate, ModifierType.Const, 0.03f),
                (StatType.DefenceRate, ModifierType.Percent, 0.03f),
                (StatType.SkillDamage, ModifierType.Const, 0.1f),
                (StatType.MoveSpeed, ModifierType.Percent, 0.05f),
                (StatType.AttackSpeed, ModifierType.Percent, 0.05f),
            ],
            stats.Zip(modifiers, static (stat, modifier) => (stat, modifier.Type, modifier.Value))
        );
        // The shorter call has to return the same values in the same order as the collecting one.
        Assert.Equal(
            modifiers.Select(static modifier => modifier.Value),
            stone.GetSubOptionStatModifiers(null).Select(static modifier => modifier.Value)
        );
        // Karma gain is read separately, and the option of -0.1 takes nothing away from the 0.2.
        // The modifiers name the stone as their source, although null was passed.
        Assert.Equal(
            (0.2f, 0, stone),
            (stone.GetKarmaGainBonusFraction(), stone.GetExtraGoldOnGainChance(), modifiers[0].Source)
        );
    }

    /// <summary>
    /// A difference of 0.0001 is already another option. NaN is equal to nothing, itself included,
    /// so such options always count as changed.
    /// </summary>
    [Theory]
    [InlineData(0.1f, 0.100000001f, true)]
    [InlineData(0.1f, 0.1001f, false)]
    [InlineData(0, 0, true)]
    [InlineData(float.NaN, float.NaN, false)]
    public void Options_are_the_same_within_what_a_text_loses(float one, float other, bool isSame) =>
        Assert.Equal(isSame, StoneRerolls.AreSame([Option("a", 0, 0, one)], [Option("a", 0, 0, other)]));

    /// <summary>
    /// Writes one digit for each lock place, 1 for locked, so that a failed test shows the whole
    /// row at once.
    /// </summary>
    static string Locks(StoneInstance stone) =>
        string.Concat(stone.CopyOptionLocks().Select(static isLocked => isLocked ? 1 : 0));

    /// <summary>
    /// Makes a Rare stone without an id. More options or locks than fit may be passed on purpose,
    /// as the constructor has to deal with them.
    /// </summary>
    static StoneInstance Stone(int most, int options, bool[] locks, int rolls = 0) =>
        new(Item(most), ItemRarity.Rare, null, Options(options), false, rolls, locks);

    static StoneSubOption[] Options(int count) =>
        [.. Enumerable.Range(0, count).Select(static _ => Option("a", StatType.Hp, ModifierType.Const, 1))];

    static StoneSubOption Option(string key, StatType stat, ModifierType type, float value) =>
        new()
        {
            optionKey = key,
            statType = stat,
            modifierType = type,
            value = value,
        };

    /// <summary>
    /// Only the limit for options varies; a test passes another item to SetData or
    /// ApplyPromoteLocal to change that limit on a living stone.
    /// </summary>
    static StoneItem Item(int most) =>
        new()
        {
            itemID = 5003,
            itemCategory = ItemCategory.Stone,
            localizedName = null,
            itemIcon = null,
            maxSubOptionCount = most,
        };
}
