/*
 * Checks how a hero's paid look is found among his skins: the shared Karon has none and gives -1,
 * while a copy with three skins gives 3.
 */
using Xunit;

public sealed class PaidCostumeDisplayUtilTests
{
    [Fact]
    public void A_paid_look_is_the_last_of_several()
    {
        PlayerData hero = GameDriver
            .SharedContent.All<PlayerData>()
            .Single(static one => one.playerType == PlayerType.Karon);
        PlayerData several = new()
        {
            playerType = PlayerType.Karon,
            slotIcon = hero.slotIcon,
            prefab = hero.prefab,
            skins = [new(), new(), new()],
        };
        Assert.Equal(-1, PaidCostumeDisplayUtil.GetPaidCostumeSkinIndex(hero));
        // Three skins give 3, not 2, so the index counts from one, with 0 left over.
        Assert.Equal(3, PaidCostumeDisplayUtil.GetPaidCostumeSkinIndex(several));
        Assert.False(PaidCostumeDisplayUtil.IsPaidCostumeSkinIndex(several, 1));
        Assert.True(PaidCostumeDisplayUtil.IsPaidCostumeSkinIndex(several, 3));
    }
}
