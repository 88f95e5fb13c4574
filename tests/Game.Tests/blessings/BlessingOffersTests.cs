/*
 * Checks that the offers judge rightly which blessings would do nothing for the current hero. Each
 * case starts a game with one hero, makes it the current one, announces its spawn, and lets it use
 * its skill on a foe in a room. What then happens, an activation or an area hit, is compared with
 * the answer of IsInVain, so the rule is measured against play and not against a list.
 */
using Engine;
using Xunit;

public sealed class BlessingOffersTests
{
    [Theory]
    [InlineData("warrior")]
    [InlineData("archer")]
    [InlineData("silvia")]
    public void What_only_a_charge_sets_off_comes_last_to_a_hero_without_one(string kind)
    {
        using GameDriver driver = GameDriver.Start("ground");
        // Whatever may happen does.
        driver.Game.Add<IChance>(new FixedChance(0));
        Player hero = driver.Put<Player>(kind, 4, 4);
        driver.Find<GameManager>().currentPlayerType = hero.playerType;
        driver.Manager<SaveLoadDataManager>().Local.normalRunCount = 3;
        BlessingOffers offers = driver.Find<BlessManager>().Offers;
        Bless javelin = driver.Content.Get<Bless>("javelin");
        // The second argument lets in blessings that would be in vain. For a hero without a charge
        // bar, the javelin is refused with false and allowed with true.
        Assert.Equal(
            (hero.UsesActiveSkillChargeBar, true),
            (offers.MayBeDrawn(javelin, false, isOpenToAll: true), offers.MayBeDrawn(javelin, true, isOpenToAll: true))
        );

        driver.Manager<EventManager>().OnPlayerSpawned?.Invoke(hero);
        RoomController room = driver.EnterRoom();
        int worked = 0;
        driver.Manager<EventManager>().OnBlessingEffectActivated += _ => worked++;
        foreach (Bless record in driver.Content.All<Bless>().Where(UsesCharge))
        {
            var blessing = new BlessInstance(record, -1);
            hero.currentPlayerBlesses.AddBlessing(blessing);
            hero.currentPlayerBlesses.ReapplyAllBuffs();
            // The skill may move the hero, so it goes back to the cell beside the new foe each
            // time.
            hero.TeleportToGrid(driver[4, 4]);
            room.RegisterSpawnedEnemy(driver.Put<Enemy>("sparring-foe", 5, 4), countTowardsClear: true);
            // Reset only now, so that activations from adding the blessing or placing the foe
            // don't count as work of the charge.
            worked = 0;
            driver.Press(Key.D);
            driver.Run(0.5f);
            driver.Press(Key.D, 1.5f);
            driver.Run(0.5f);
            driver.PutAwayEnemies();
            hero.currentPlayerBlesses.RemoveBlessing(blessing.InstanceID);
            // IsInVain is asked after the blessing is gone, so that the blessing itself can't sway
            // the answer. The record stands on both sides only to name the blessing in a failure.
            Assert.Equal((record, worked == 0), (record, BlessingOffers.IsInVain(record)));
        }

        static bool UsesCharge(Bless record) => record.sourceTags.HasFlag(BlessSourceTag.Charge);
    }

    [Fact]
    public void What_needs_area_attacks_comes_last_to_heroes_without_any_and_their_signs_tell_who_has_them()
    {
        for (PlayerType type = PlayerType.Warrior; type < PlayerType.Total; type++)
        {
            using GameDriver driver = GameDriver.Start("ground");
            Player hero = driver.Put<Player>(type.ToString().ToLowerInvariant(), 2, 4);
            driver.Find<GameManager>().currentPlayerType = type;
            driver.Manager<EventManager>().OnPlayerSpawned?.Invoke(hero);
            RoomController room = driver.EnterRoom();
            bool strikesAreas = false;
            // The flag stays set once an area is struck, and the loop below ends with that round.
            hero.AttackSystem.onAreaAttackHit += (_, _) => strikesAreas = true;
            // E100's skill strikes an area only when it is overloaded, and Niv's storm gathers by her blows.
            for (int i = 0; i < 12 && !strikesAreas; i++)
            {
                driver.PutAwayEnemies();
                hero.TeleportToGrid(driver[2, 4]);
                room.RegisterSpawnedEnemy(driver.Put<Enemy>("sparring-foe", 3, 4), countTowardsClear: true);
                for (int blow = 0; blow < 3; blow++)
                {
                    driver.Press(Key.D);
                    driver.Run(0.4f);
                }
                driver.Press(Key.D, 1.5f);
                driver.Run(1);
            }
            Bless fireworks = driver.Content.Get<Bless>("fireworks");
            Assert.Equal((type, !strikesAreas), (type, BlessingOffers.IsInVain(fireworks)));
            // Owned blessings count as well: with nova, even a hero without area attacks of its
            // own has a use for the fireworks.
            hero.currentPlayerBlesses.AddBlessing(new(driver.Content.Get<Bless>("nova"), -1));
            Assert.False(BlessingOffers.IsInVain(fireworks));
        }
    }
}
