/*
 * Puts all blessings of the content through the same rough treatment and looks for lasting
 * changes, failures and allocations. Use sets off what blessings answer to, Rest lets it run out,
 * and All takes the figures that are compared before and after. The fifty-times test tries
 * blessings one by one, while the vanishing and allocation tests give the hero all of them at
 * once. The last test plays nothing and only reads the records.
 */
using Engine;
using Xunit;

/// <summary>All blessings of the content, so a new one is tried too.</summary>
public sealed class EveryBlessingTests : IDisposable
{
    readonly BoardGame _game = new();
    /// <summary>
    /// The number of pooled objects that are out when nothing is going on; Rest waits until the
    /// count is back to it.
    /// </summary>
    int _inPlay;

    Player Hero => _game.Hero;
    GameDriver Driver => _game.Driver;
    Bless[] Records => [.. Driver.Content.All<Bless>()];

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Given_used_and_taken_fifty_times_it_leaves_nothing_behind()
    {
        // What the first fight makes stays for the next ones.
        Enemy first = Foe();
        Use(first);
        first.HealthSystem.ForceKill();
        // The number to wait for is still 0 here, so this rest ends when the pool has nothing out,
        // or after 24 * 0.5 = 12 seconds.
        Rest();
        var mistakes = new List<string>();
        (string Name, float Value)[] before = All();
        // Taken after the first fight and its rest, because what that fight leaves in play is no
        // fault of a blessing.
        _inPlay = Driver.Game.Pool.Outstanding;
        foreach (Bless record in Records)
        {
            Enemy foe = Foe();
            for (int i = 0; i < 50; i++)
            {
                BlessInstance blessing = _game.Own(record, grade: i % 4);
                Use(foe);
                // The grade moves on while the blessing is owned, from 3 back to 0, so it is
                // removed with another grade than it was given with. Whatever the first grade
                // added must be gone as well.
                blessing.SetBaseGrade((i + 1) % 4);
                _game.Owned.ReapplyAllBuffs();
                // Time passes in only five of the fifty rounds, so most removals come right after
                // the use, with effects still under way.
                if (i % 10 == 9)
                    Driver.Run(0.3f);
                if (foe.IsDie)
                    foe = Foe();
                _game.Owned.RemoveBlessing(blessing.InstanceID);
            }
            foe.HealthSystem.ForceKill();
            Rest();
            // The figures are paired by position and compared exactly, so even a tiny rounding
            // rest that builds up over fifty rounds is reported.
            foreach (((string name, float value), (_, float now)) in before.Zip(All()))
                if (value != now)
                    mistakes.Add($"{record.Name}: {name} was {value} and is {now}");
            if (mistakes.Count > 0)
                break; // The next blessings would tell of the same change.
        }
        Assert.True(mistakes.Count == 0, string.Join("\n", mistakes));
    }

    /// <summary>Whatever fails inside the game fails the test, too, when its game ends.</summary>
    [Theory]
    [InlineData("foe")]
    [InlineData("hero")]
    [InlineData("blessings")]
    [InlineData("room")]
    [InlineData("scene")]
    public void Whatever_vanishes_in_the_middle_all_blessings_bear_it(string gone)
    {
        // The rounds wait 0, 0.1 and 0.2 seconds before something vanishes, which catches the
        // effects at different stages.
        for (int round = 0; round < 3; round++)
        {
            Enemy foe = Foe();
            foreach (Bless record in Records)
                _game.Own(record, grade: 3);
            for (int i = 0; i < 20; i++)
                Use(foe);
            // Some of what the blessings began is still to come.
            Driver.Run(0.1f * round);
            switch (gone)
            {
                case "foe":
                    Pool.Return(foe.Object);
                    break;
                case "hero":
                    Hero.Object.IsOn = false;
                    break;
                case "blessings":
                    _game.Owned.ClearAllArtifacts(clearDictionary: true);
                    break;
                case "room":
                    Driver.Manager<GameManager>().CurrentRoom = null;
                    break;
                default:
                    Driver.Game.Scenes.Load("ground");
                    break;
            }
            Driver.Run(2);
            // A loaded scene replaces the one that the hero stood in, so there is only one round
            // of this case.
            if (gone == "scene")
                return;
            // Undoes what the round did to the hero, so that the next one doesn't start with the
            // blessings doubled.
            Hero.Object.IsOn = true;
            _game.Owned.ClearAllArtifacts(clearDictionary: true);
        }
    }

    [Fact]
    public void A_calm_step_with_all_blessings_allocates_nothing()
    {
        foreach (Bless record in Records)
            _game.Own(record, grade: 3);
        // What is made on first use has two seconds to come into being, and only the second after
        // that is measured.
        Driver.Run(2);
        Assert.Equal(0, Garbage.Of(() => Driver.Run(1)));
    }

    [Fact]
    public void Whatever_is_sent_out_shows_a_sign_of_its_kind()
    {
        const AttackSynergyTag Kinds = AttackSynergyTag.Projectile | AttackSynergyTag.Area | AttackSynergyTag.Summon;
        Assert.Empty(
            Records
                .Where(record =>
                    record.sourceTags == BlessSourceTag.None
                    && AttacksOf(record.buffEffect).Any(attack => (attack.synergyTags & Kinds) != 0)
                )
                .Select(record => record.Name)
        );

        // Finds attacks only in public fields, held singly or as a list by grade. An attack kept
        // in another way escapes this test.
        static IEnumerable<AttackData> AttacksOf(BlessBuff buff) =>
            buff.GetType()
                .GetFields()
                .SelectMany(field =>
                    field.GetValue(buff) switch
                    {
                        AttackData attack => [attack],
                        AttacksByGrade list => list.attacks,
                        _ => Array.Empty<AttackData>(),
                    }
                );
    }

    Enemy Foe()
    {
        // Goes to the right along the hero's row until a cell is free, so a new foe can be put
        // down while others still stand.
        for (int x = 5; ; x++)
            if (!Driver[x, 4].HasMainObject())
                return Driver.Put<Enemy>("sparring-foe", x, 4);
    }

    /// <summary>Does all that blessings answer to.</summary>
    void Use(Enemy foe)
    {
        AttackSystem attacks = Hero.AttackSystem;
        HealthSystem health = Hero.HealthSystem;
        foreach (AttackData attack in new[] { Hero.normalAttack, Hero.chargeAttack })
            attacks.OnTargetHit(foe.HealthSystem, attack, default, default);
        // The hit of 8 is more than the shield of 5, so blessings that answer to a lost shield and
        // those that answer to lost life both get their cue.
        health.AddShield(5);
        health.TakeDamage(Fighters.Hit(8, foe));
        health.ReleaseImmortal(); // Every hit protects a hero for a moment.
        Hero.thisController.AddChargeProgress(0.5f);
        _game.EnterRoom();
        Driver.Manager<EventManager>().OnEnemyCountChanged?.Invoke(5);
        Driver.Step();
        // Without this, the hits of fifty rounds would add up and kill the hero.
        health.SetCurrentHealth(100, 0);
    }

    /// <summary>Plays until all that was begun is over.</summary>
    void Rest()
    {
        // Some things last for ten seconds, others have gone at once.
        for (int i = 0; i < 24 && (i == 0 || Driver.Game.Pool.Outstanding > _inPlay); i++)
            Driver.Run(0.5f);
        // Puts life and shield back to where they were when the first figures were taken, so that
        // the cost of a fight doesn't pass for a trace.
        Hero.HealthSystem.SetCurrentHealth(100, 0);
    }

    /// <summary>What a blessing could leave changed.</summary>
    (string, float)[] All() => [.. Traces.Of(Hero), ("objects in play", Driver.Game.Pool.Outstanding)];
}
