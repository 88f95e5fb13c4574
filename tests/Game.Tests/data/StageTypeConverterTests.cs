/*
 * Checks how a stage is turned into its flag, its theme and its kind of mode. The tables name the
 * numbers at the edges, while the loops go through whole enums, so new names are tested as well.
 */
using Xunit;

public sealed class StageTypeConverterTests
{
    [Theory]
    [InlineData(StageType.Camp, 1 << 0)]
    [InlineData(StageType.Tutorial, 1 << 1)]
    [InlineData(StageType.Training, 1 << 5)]
    [InlineData(StageType.Harbor, 1 << 14)]
    [InlineData(StageType.Gate, 1 << 15)]
    [InlineData(StageType.GoldenGhoul, 0)]
    [InlineData((StageType)90, 0)]
    public void A_stage_has_its_bit(StageType stage, int bit) =>
        Assert.Equal((StageTypeWithFlag)bit, StageTypeConverter.StageTypeToFlag(stage));

    [Fact]
    public void Every_stage_with_a_bit_of_its_name_gets_that_bit()
    {
        // Goes from the bit to its word and on to the stage of that name, so Harbor must come back
        // as 1 << 14. Parse throws if a bit has no stage of its name.
        foreach (StageTypeWithFlag bit in Enum.GetValues<StageTypeWithFlag>())
            Assert.Equal(bit, StageTypeConverter.StageTypeToFlag(Enum.Parse<StageType>(bit.ToString())));
    }

    [Theory]
    [InlineData(89, false)]
    [InlineData(90, true)]
    [InlineData(99, true)]
    [InlineData(100, false)]
    public void Special_modes_have_the_stages_from_90_to_99(int stage, bool isEvent) =>
        Assert.Equal(isEvent, StageTypeConverter.IsEventStage((StageType)stage));

    [Fact]
    public void Classic_stages_belong_to_their_theme_and_keep_their_order()
    {
        foreach (ThemeGroup group in Enum.GetValues<ThemeGroup>())
        foreach (StageType stage in StageTypeConverter.GetClassicCandidates(group))
            Assert.Equal(group, StageTypeConverter.GetThemeGroup(stage));

        // The order of the list is compared too, not just what is in it.
        Assert.Equal(
            [StageType.Kitchen, StageType.Library, StageType.Harbor],
            StageTypeConverter.GetClassicCandidates(ThemeGroup.Theme2)
        );
        Assert.Empty(StageTypeConverter.GetClassicCandidates(ThemeGroup.None));
        // A stage outside the classic themes gets None instead of an error.
        Assert.Equal(ThemeGroup.None, StageTypeConverter.GetThemeGroup(StageType.ForbiddenForest));
    }
}
