/*
 * Sets all blessings of the blow gallery loose together, to see that they neither feed each other
 * without end nor leave anything behind. The first test strikes a sturdy crowd and waits for
 * silence. The second breaks the fight off at a changing moment, by removing the foes, the hero or
 * the blessings, then compares pool and hero with what they were before. A seeded chance takes the
 * place of the lucky one, so that a failing run can be repeated.
 */
using Engine;
using Xunit;

/// <summary>Blessings that answer a blow where it lands, all together.</summary>
public sealed class BlowBlessingTests() : BlowFight(isLucky: true)
{
    [Fact]
    public void All_of_them_together_come_to_rest()
    {
        Driver.Game.Add<IChance>(new SeededChance(1));
        // Eight foes in each of three rows, the rows three cells apart.
        Enemy[] crowd = [.. Enumerable.Range(0, 24).Select(i => Foe(i % 8, i / 8 * 3))];
        // With so much life the foes outlast the fight, and the blessings keep having targets.
        foreach (Enemy foe in crowd)
            foe.AttributeSystem.SetBaseStat(StatType.Hp, 1_000_000);
        GiveAll();
        for (int i = 0; i < 20; i++)
        {
            Attacks.GenerateAttack(Hero.chargeAttack, Hero);
            Strike(crowd[i]);
            Driver.Run(0.1f);
        }
        // Shows that the blessings really answered; without this, silence at the end would mean
        // little.
        Assert.True(Hits.Count > 500);
        // An illness would wander for ever through a crowd that nothing kills.
        Board.Owned.RemoveBlessing(Driver.Content.Get<Bless>("contagion").itemID);
        Driver.Run(30);
        // Hits from the time of calming down are forgotten, and only the last second has to be
        // quiet.
        Hits.Clear();
        Driver.Run(1);
        Assert.Empty(Hits);
    }

    [Theory]
    [InlineData("foes")]
    [InlineData("hero")]
    [InlineData("blessings")]
    public void Nothing_of_them_outlasts_the_foes_the_hero_or_the_blessings(string gone)
    {
        var chance = new SeededChance(1);
        Driver.Game.Add<IChance>(chance);
        // All rounds share one board and one chance, so each breaks off elsewhere, and what one
        // leaves behind burdens the next.
        for (int round = 0; round < 12; round++)
        {
            // Taken before foes and blessings arrive, as the state that everything must return to.
            int before = Driver.Game.Pool.Outstanding;
            (string, float)[] usual = Traces.Of(Hero);
            Enemy[] foes = [Foe(5, 4), Foe(6, 5), Foe(5, 3)];
            GiveAll();
            for (int i = chance.Next(1, 30); i > 0; i--)
            {
                if (i % 3 == 0)
                    Attacks.GenerateAttack(Hero.chargeAttack, Hero);
                // A foe may have fallen in an earlier step and is then passed over.
                if (foes[i % 3] is { IsDie: false } foe)
                    Strike(foe);
                Driver.Run(chance.Next(1, 12) / 120f);
            }
            if (gone == "foes")
                PutAway();
            else if (gone == "hero")
                Hero.Object.IsOn = false;
            else
                Board.Owned.ClearAllArtifacts(clearDictionary: true);
            Driver.Step();
            Assert.Empty(All<FollowingMark>());
            // Phantoms stay with their hero when a foe goes.
            if (gone != "foes")
                Assert.Empty(All<IllusionPhantom>());
            // Whatever was taken away first, the rest now goes too, and the hero is switched on
            // again for the next round.
            Hero.Object.IsOn = true;
            Board.Owned.ClearAllArtifacts(clearDictionary: true);
            PutAway();
            // Effects under way get up to 9 seconds to give their objects back.
            Driver.StepUntil(() => Driver.Game.Pool.Outstanding == before, 9);
            Assert.Equal(usual, Traces.Of(Hero));

            void PutAway()
            {
                // Runs twice in the round where the foes go first, so foes already returned, or
                // dying, are left out.
                foreach (Enemy foe in foes)
                    if (foe is { Object.IsActive: true, IsDie: false })
                        Pool.Return(foe.Object);
            }
        }
    }

    void GiveAll()
    {
        // The names come from the gallery itself, so a blessing added there is tried here without
        // a change.
        foreach (Bless record in Driver.Content.Get<Template>("scene-blessings-blows").Get<BlessingGallery>().blessings)
            Own(record.Name, grade: 3);
    }
}
