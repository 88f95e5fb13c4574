/*
 * Covers a boss who lays bombs, slows time in a field and changes shape at half health. The bomb
 * and shape tests switch off his AI and lower his health directly to start the change at a known
 * moment. The test of a second initialisation looks for doubled fields, and the last one needs no
 * boss, since it takes two fields from the pool and moves a hero in and out. Most checks depend on
 * how much game time has passed since the step before.
 */
using Engine;
using Xunit;

public sealed class TimeTravelerTests : BossGround
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Bombs_keep_their_size_when_he_changes_and_vanish_with_his_death(bool falls)
    {
        var traveler = Put<EnemyTimeTraveler>("time-traveler", 4, 7);
        Player hero = Driver.Put<Player>("warrior", 4, 2);
        HealthSystem health = traveler.HealthSystem;
        traveler.aiMachine.OnDisableAI();
        const int SmallBombCells = 5,
            LargeBombCells = 9;
        int before = hero.CurrentHp;
        // The hero stands just outside of a small bomb. The large ones of his second half reach him.
        traveler.InstallBomb(Driver[4, 4]);
        // The first bomb is already lying when he drops to half health, so its five cells must
        // survive the change.
        health.SetCurrentHealth(health.MaxHp / 2, 0);
        Driver.Run(1.5f);
        Assert.Equal(SmallBombCells, CountWarnings());
        traveler.InstallBomb(Driver[4, 4]);
        // Both bombs are burning now, which makes 5 + 9 = 14 marked cells.
        Assert.Equal(SmallBombCells + LargeBombCells, CountWarnings());
        // The first bomb is now 2.1 seconds old and the second 0.6, and the hero is still unhurt
        // by either.
        Driver.Run(0.6f);
        Assert.Equal(before, hero.CurrentHp);
        if (falls)
            health.ForceKill();
        Driver.Run(1.6f);
        // If the boss lives, the second bomb must have hurt the hero. If he fell, it must not. The
        // warnings are gone in both cases.
        Assert.Equal((!falls, 0), (hero.CurrentHp < before, CountWarnings()));
        Assert.Null(Driver.Game.Tree.Root.Find("TimeBombLate"));
    }

    [Fact]
    public void If_he_begins_anew_he_still_slows_time_in_one_place_only()
    {
        var traveler = Put<EnemyTimeTraveler>("time-traveler", 4, 7);
        // Initialises a boss who is already on the board, which could leave him with two running
        // sets of behaviour.
        Assert.True(traveler.Initialize(traveler.ThisGrid));
        traveler.aiMachine.OnDisableAI();
        Driver.StepUntil(() => CountFields() > 0, 10);
        // Gives a second field a moment to appear. Without it the count could be taken just before
        // a duplicate shows up.
        Driver.Run(0.1f);
        Assert.Equal(1, CountFields());

        int CountFields()
        {
            List<TimeSlowFieldZone> fields = [];
            Driver.Game.Tree.Root.GetAllInChildren(fields);
            return fields.Count;
        }
    }

    [Fact]
    public void If_he_falls_while_he_changes_he_keeps_his_old_shape()
    {
        var traveler = Put<EnemyTimeTraveler>("time-traveler", 4, 7);
        HealthSystem health = traveler.HealthSystem;
        traveler.aiMachine.OnDisableAI();
        Sprite seen = traveler.Object.GetInChildren<Sprite>();
        Picture before = seen.picture;
        health.SetCurrentHealth(health.MaxHp / 2, 0);
        // Long enough for the change to have begun, but not to have ended.
        Driver.Run(0.3f);
        health.ForceKill();
        // Looks twenty times over two seconds, so a picture that is swapped only briefly is
        // noticed too.
        for (int part = 0; part < 20; part++)
        {
            Driver.Run(0.1f);
            Assert.Same(before, seen.picture);
        }
    }

    [Fact]
    public void A_field_slows_only_a_hero_who_stands_in_it_and_ends()
    {
        Player hero = Driver.PutImmortalHero(4, 4);
        AttributeSystem stats = hero.AttributeSystem;
        float usual = stats.GetCalculateStat(StatType.MoveSpeed);
        // Two fields share one cell, so leaving it must undo the slowing of both before the speed
        // is exactly the usual one again.
        TimeSlowFieldZone[] fields =
        [
            .. Enumerable
                .Range(0, 2)
                .Select(_ => Pool.Get(Driver.Content.Get<Template>("slow-field"), default).Get<TimeSlowFieldZone>()),
        ];
        foreach (TimeSlowFieldZone field in fields)
            field.ActivateAt(Driver[4, 4]);
        Assert.True(stats.GetCalculateStat(StatType.MoveSpeed) < usual);
        Assert.True(hero.PerformTeleportAction(Driver[8, 4]));
        Driver.Run(1.5f);
        Assert.Equal(usual, stats.GetCalculateStat(StatType.MoveSpeed));
        Assert.True(hero.PerformTeleportAction(Driver[4, 4]));
        Driver.Run(0.1f);
        Assert.True(stats.GetCalculateStat(StatType.MoveSpeed) < usual);
        // The hero stays inside this time, so his speed returns only because the fields run out.
        // They were active for 1.6 seconds before this full duration began.
        Driver.Run(fields[0].seconds);
        Assert.Equal((usual, false), (stats.GetCalculateStat(StatType.MoveSpeed), fields[0].IsActive));
    }

    /// <summary>
    /// Leaves out areas that still exist but are no longer active.
    /// </summary>
    int CountWarnings() => Driver.FindAll<DangerArea>().Count(area => area.IsActive);
}
