/*
 * Presses the keys of the hero playground and reads from the save data who is active, how strong
 * he is and who supports him.
 */
using Engine;
using Xunit;

public sealed class PlaygroundHeroesTests
{
    [Fact]
    public void Keys_choose_the_hero_his_level_and_who_supports_him()
    {
        using var driver = GameDriver.Start("heroes");
        foreach (Key key in new[] { Key.H, Key.H, Key.B, Key.B, Key.U, Key.I, Key.I })
        {
            driver.Press(key);
            driver.Run(0.1f);
        }
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        Assert.Equal(PlayerType.Archer, GameManager.Instance.ActivePlayer.playerType);
        Assert.Equal(
            (2, PlayerType.Warrior, PlayerType.Dwarf),
            (
                save.GetCharacterProgress(PlayerType.Archer).breakthroughLevel,
                save.Supports.Of(PlayerType.Archer, 0),
                save.Supports.Of(PlayerType.Archer, 1)
            )
        );
        // H was pressed twice, and a hero who was replaced must not stay in the list of players.
        Assert.Single(GameManager.AllPlayers);
    }
}
