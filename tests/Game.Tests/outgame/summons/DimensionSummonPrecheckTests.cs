/*
 * Checks what is decided before a dimension summon is sent: a pending one is recovered first
 * whatever the stones, and otherwise only a payment in stones whose known count is below the
 * price, such as 4 for 5, is refused.
 */
using Xunit;
using static GachaManager;

public sealed class DimensionSummonPrecheckTests
{
    [Theory]
    [InlineData(true, true, true, 0, 5, DimensionSummonPrecheck.RecoverPending)]
    [InlineData(false, true, true, 4, 5, DimensionSummonPrecheck.KnownShortage)]
    [InlineData(false, true, true, 4, 0, DimensionSummonPrecheck.Send)]
    [InlineData(false, false, true, 0, 5, DimensionSummonPrecheck.Send)]
    [InlineData(false, true, false, 0, 5, DimensionSummonPrecheck.Send)]
    public void Only_a_known_shortage_of_catalyst_stones_is_refused_without_the_server(
        bool isPending,
        bool paysStones,
        bool isKnown,
        int stones,
        int price,
        DimensionSummonPrecheck expected
    ) => Assert.Equal(expected, EvaluateDimensionSummonPrecheck(isPending, paysStones, isKnown, stones, price));
}
