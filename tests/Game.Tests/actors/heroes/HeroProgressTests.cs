/*
 * Reads heroes' progress through the save manager and checks that missing records are answered
 * with defaults and stored skins are cleaned up.
 */
using Xunit;

public sealed class HeroProgressTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void A_hero_without_a_record_gets_a_fresh_one_and_skins_are_put_in_order()
    {
        SaveLoadDataManager save = _ground.Manager<SaveLoadDataManager>();
        save.Server.characterProgress =
        [
            new()
            {
                type = PlayerType.Kaen,
                breakthroughLevel = 4,
                unlockedSkinIndices = [3, 1, 3, -1],
            },
        ];
        Assert.True(save.GetCharacterProgress(PlayerType.Mage).isUnlocked);
        Assert.False(save.GetCharacterProgress(PlayerType.Archer).isUnlocked);
        Assert.Equal(0, save.GetCharacterProgress(PlayerType.Mage).breakthroughLevel);
        // From 3, 1, 3, -1 the negative and the double are dropped, the rest is sorted, and 0 is
        // there though it was not stored.
        Assert.Equal([0, 1, 3], save.GetCharacterProgress(PlayerType.Kaen).unlockedSkinIndices);
        Assert.Equal(4, save.GetCharacterProgress(PlayerType.Kaen).breakthroughLevel);
        // Asking for the mage and the archer has added no records of theirs.
        Assert.Single(save.Server.characterProgress);
    }
}
