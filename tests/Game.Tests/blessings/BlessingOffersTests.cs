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
            hero.TeleportToGrid(driver[4, 4]);
            room.RegisterSpawnedEnemy(driver.Put<Enemy>("sparring-foe", 5, 4), countTowardsClear: true);
            worked = 0;
            driver.Press(Key.D);
            driver.Run(0.5f);
            driver.Press(Key.D, 1.5f);
            driver.Run(0.5f);
            driver.PutAwayEnemies();
            hero.currentPlayerBlesses.RemoveBlessing(blessing.InstanceID);
            Assert.Equal((record, worked == 0), (record, BlessingOffers.IsInVain(record)));
        }

        static bool UsesCharge(Bless record) => record.sourceTags.HasFlag(BlessSourceTag.Charge);
    }
}
