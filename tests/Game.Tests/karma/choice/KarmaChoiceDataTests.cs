/*
 * Checks that a curse's remaining floors are its duration less the elapsed floors, kept between
 * zero and the duration: 7 of 5 gives 0, -1 of 5 gives 5.
 */
using Xunit;
using KarmaChoiceData = KarmaChoiceUIController.KarmaChoiceData;

public sealed class KarmaChoiceDataTests
{
    [Theory]
    [InlineData(5, 7, 0)]
    [InlineData(5, -1, 5)]
    [InlineData(0, 1, 0)]
    public void A_curse_counts_its_floors_down_to_none(int duration, int elapsed, int left) =>
        Assert.Equal(
            left,
            new KarmaChoiceData
            {
                negativeDurationFloors = duration,
                negativeElapsedFloors = elapsed,
            }.NegativeRemainingFloors
        );
}
