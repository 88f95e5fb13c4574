/*
 * Compares the combat power that the game computes with what the server accepts and shows. The
 * first two tests dress a hero, send or show his power and read it back from the board or the
 * popup. The last one needs no board: it holds the starting values of the heroes and stones
 * against the limits in the ranking rules. Content that raises a stat or adds a piece can
 * therefore fail here until those limits are raised too.
 */
using Server;
using Xunit;

/// <summary>The server doesn't believe in more combat power than the player can own.</summary>
public sealed class OwnedPowerTests : IDisposable
{
    const int BestTier = 3;

    readonly EquipmentGame _game = new(scene: "ground");

    public void Dispose() => _game.Dispose();

    [Fact]
    public void No_honest_hero_is_told_to_be_weaker_than_he_is()
    {
        GameDriver driver = _game.Driver;
        Player hero = driver.Put<Player>("tsubaki", 4, 4);
        // Goes through each line of equipment that the content has, so a new line is tested
        // without a change here.
        foreach (
            int line in driver.Content.All<EquipmentPieces>().Select(static piece => piece.line).Distinct().Order()
        )
        {
            int[] pieces =
            [
                .. driver
                    .Content.All<EquipmentPieces>()
                    .Where(piece => piece.line == line)
                    .Select(static piece =>
                        new EquipmentKind(ItemRarity.Legend, piece.slot, BestTier, piece.line).ItemId
                    ),
            ];
            _game.Give(pieces).Wear(pieces);
            // Has to come before the reading, which only gets what the board already holds.
            SubmitPower();
            int power = (int)MathF.Round(hero.AttributeSystem.GetStableCombatPower()),
                told = ReadPower();
            // Only too low a figure fails. It would mean that the server has cut down a power that
            // the hero really has.
            Assert.True(told >= power, $"line {line}: {told} of {power}");
        }
    }

    [Fact]
    public void Whoever_has_grown_finds_his_new_power_when_he_opens_the_rankings()
    {
        GameDriver driver = _game.Driver;
        Player hero = driver.Put<Player>("warrior", 4, 4);
        SubmitPower();
        string before = Shown();
        // The first time the board comes from the server, then from memory.
        foreach (int piece in (int[])[EquipmentGame.Ruby, EquipmentGame.Drop])
        {
            _game.Give(piece).Wear(piece);
            string now = Shown();
            Assert.Equal(
                ($"{MathF.Round(hero.AttributeSystem.GetStableCombatPower()):N0}", true),
                (now, now != before)
            );
            before = now;
        }

        // Opens and closes the popup for each reading, since it is the opening that has to bring
        // the new power. The text can still be read after closing.
        string Shown()
        {
            driver.Find<PopupCanvasManager>().OpenRankingPopup();
            driver.Run(1.5f);
            LeaderboardPopupUI popup = Popups.Get<LeaderboardPopupUI>();
            popup.Close();
            driver.Run(1);
            return popup.layout.mySlot.scoreText.Value;
        }
    }

    [Fact]
    public void No_hero_and_no_stone_begins_with_more_than_the_server_knows()
    {
        RankingRules rules = SteadyContent.Read().Get<RankingRules>(RankingRules.ResourceName);
        foreach (PlayerData one in _game.Driver.Find<DataManager>().PlayerDB.players)
        {
            // The hero is put into the scene by the name of his first skin.
            Player hero = _game.Driver.Put<Player>(one.GetSkinPrefab(0).Name, 4, 4);
            AttributeSystem stats = hero.AttributeSystem;
            StrongestHero most = rules.strongestHero;
            Assert.True(
                stats.GetBaseStat(StatType.Attack) <= most.attack
                    && stats.GetBaseStat(StatType.Hp) <= most.hp
                    && stats.GetBaseStat(StatType.CriticalRate) <= most.criticalRate
                    && stats.GetBaseStat(StatType.CriticalDamage) <= most.criticalDamage
                    && hero.StartShield == 0,
                one.Name
            );
            // Removes him before the next hero takes the same place.
            hero.Object.Destroy();
        }
        Assert.All(_game.Driver.Content.All<Item>().OfType<StoneItem>(), stone =>
            Assert.All(stone.baseStats, stat => Assert.True(stat.value <= rules.strongestStone))
        );
    }

    /// <summary>
    /// Forced, so that a score is sent even if it hasn't risen. The test stops here if sending
    /// fails.
    /// </summary>
    void SubmitPower() =>
        Assert.True(
            _game.Driver.Ask(static ct =>
                LeaderboardService.Instance.SubmitCurrentCategoryScoreAsync(
                    LeaderboardService.CategoryCombatPower,
                    forceSubmit: true,
                    ct
                )
            )
        );

    /// <summary>The player's power on the board of the server.</summary>
    int ReadPower() =>
        _game
            .Driver.Ask(static ct =>
                LeaderboardService.Instance.GetAsync(
                    LeaderboardService.CategoryCombatPower,
                    null,
                    forceRefresh: true,
                    1,
                    ct
                )
            )
            .myEntry.scorePrimary;
}
