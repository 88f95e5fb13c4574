/*
 * Checks that heroes who leave in the middle of things give back what they took from the pool and
 * leave nothing to the next hero of their kind. One hero comes and goes first, and the pool's
 * count after him is the baseline. Then four more in turn do twenty random acts each and are
 * removed without waiting for an end. Each must begin with the same traces as the first of the
 * four, and at the end the pool must be back at the baseline.
 */
using Engine;
using Xunit;

/// <summary>
/// Somebody who presses anything, is stunned, opens popups and changes heroes in the middle of it all.
/// </summary>
public sealed class HeroChangeTests
{
    const int Changes = 4,
        Acts = 20;

    [Theory]
    [MemberData(nameof(EveryHeroTests.All), MemberType = typeof(EveryHeroTests))]
    public void A_hero_who_goes_takes_all_that_was_his(PlayerType type)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        string template = Heroes.TemplateOf(type);
        // Each hero has his own fixed seed, so a failing run can be repeated with the same acts.
        var chance = new SeededChance((int)type);
        Enemy[] foes = [ground.PutTarget(2, 0), ground.PutTarget(3), ground.PutTarget(5, 2)];
        ground.BeginFight(foes);
        // Some things are made only once, by the first hero of his kind.
        Leave(ground, ground.PutHero<Player>(template, level: 5));
        ground.Run(3);
        int outstanding = ground.Game.Pool.Outstanding;
        (string, float)[]? fresh = null;
        for (int change = 0; change < Changes; change++)
        {
            Player hero = ground.PutHero<Player>(template, level: 5);
            (string, float)[] now = Traces.Of(hero);
            // The first change sets the measure and is compared with itself; the three after it
            // are the real test.
            fresh ??= now;
            Assert.Equal(fresh, now);
            for (int act = 0; act < Acts; act++)
                Act(ground, hero, chance);
            Leave(ground, hero);
        }
        // The foes outlive the heroes, so conditions still on them are released before the count.
        // The ten seconds after that let the rest run out.
        foreach (Enemy foe in foes)
            foe.ConditionHandler.ReleaseAllConditions();
        ground.Run(10);
        Assert.True(
            outstanding == ground.Game.Pool.Outstanding,
            string.Join(
                ", ",
                ground
                    .Game.Pool.Templates.Where(kind => kind.Outstanding > 0)
                    .Select(kind => $"{kind.Template.Name} {kind.Outstanding}")
            )
        );
    }

    /// <summary>
    /// Interrupts a held key: stun, popup or cancel come while it is down, and it goes up only
    /// afterwards. Five of the eight draws interrupt nothing, so whole attacks are played as well.
    /// </summary>
    static void Act(GameDriver ground, Player hero, SeededChance chance)
    {
        Key key = chance.Pick([Key.W, Key.A, Key.S, Key.D]);
        ground.KeyDown(key);
        ground.Run(chance.Pick([0.03f, 0.1f, 0.5f, 1.1f, 2]));
        switch (chance.Next(0, 8))
        {
            case 0:
                hero.ConditionHandler.AddEffect(StatusType.Stun, 0, null, ground);
                break;
            case 1:
                GiveUpPopup popup = Popups.Open<GiveUpPopup>();
                ground.Run(0.5f);
                popup.Close();
                ground.Run(0.5f);
                break;
            case 2:
                hero.CancelCurrentActionAndIdle(false, true);
                break;
        }
        ground.KeyUp(key);
        ground.Run(chance.Between(0, 0.5f));
        // What an attack that never came has kept would make the next one stronger.
        if (hero.CurrentState == CharacterState.Idle)
            foreach (AttackData? attack in new[] { hero.normalAttack, hero.chargeAttack, hero.holdAttack })
                Assert.Null(hero.AttackSystem.GetAttackInstance(attack)?.ConsumeOneTimeModifiers());
    }

    static void Leave(GameDriver ground, Player hero)
    {
        ground.Find<GameManager>().RemovePlayer(hero);
        ground.Run(0.1f);
    }
}
