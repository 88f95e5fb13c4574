/*
 * Takes a card with a curse of each type three times and ends it by floors, by purifying and by a
 * reload. The constructor lets a stage start and the hero come to rest. The test notes his traces
 * once, before the first card, and compares them again after each end. Rounds share one hero and
 * one save, so whatever a round leaves behind would show up in the next one as well.
 */
using System.Reflection;
using Engine;
using Xunit;

/// <summary>Each curse strikes a hero in the first room of a stage, and ends in each way that there is.</summary>
public sealed class EveryCurseTests : IDisposable
{
    const int Floors = 2;

    readonly GameDriver _driver = GameDriver.Start("stage");
    readonly KarmaManager _karma;
    /// <summary>
    /// Numbers the gains, so that no two cards taken in the test share a positive effect id.
    /// </summary>
    int _gains;

    public EveryCurseTests()
    {
        _karma = _driver.Find<KarmaManager>();
        _driver.WaitForRoom();
        Rest();
    }

    static Player Hero => GameManager.Instance.ActivePlayer;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Whatever_strikes_leaves_nothing_behind_when_it_ends()
    {
        string[] plain = Traces(Hero);
        // One curse stands for its type, so other grades of the same effect aren't tried.
        foreach (
            KarmaNegativeEffect curse in _driver.Content.All<KarmaNegativeEffect>().DistinctBy(curse => curse.GetType())
        )
        {
            foreach (Action end in (Action[])[EndByFloors, Purify, Return])
            {
                Assert.True(
                    _karma.Cards.Take(new PlainGain { effectId = $"gain {_gains++}" }, curse, curse.Grade, Floors)
                );
                // Only a curse that is applied again on respawn has to show in the traces while it
                // lasts. One that takes something once passes by its type instead.
                bool isFelt = curse.ReapplyOnRespawn && !plain.SequenceEqual(Traces(Hero));
                Assert.True(isFelt || curse is KarmaNegativeLossEffect, $"{curse} does nothing.");
                Strike();
                end();
                Rest();
                // Except keeps just the traces that weren't there before, so a stat that ends at
                // another value is listed with its new number. The curse stands on both sides to
                // name itself when the check fails.
                Assert.Equal((curse, ""), (curse, string.Join(", ", Traces(Hero).Except(plain))));
            }
        }
    }

    void EndByFloors()
    {
        for (int floor = 0; floor < Floors; floor++)
            _karma.AdvanceNegativeKarmaFloor(floor, floor + 1);
        Assert.Empty(_karma.Cards.Curses);
        // Cards stay in the save after their curse has ended. The next round counts from floor 0
        // again, so their progress goes back to 0 too.
        foreach (KarmaCardSaveData card in _driver.Find<SaveLoadDataManager>().Runtime.acquiredKarmaCards)
            card.negativeLastProgressFloor = 0;
    }

    void Purify() => _karma.PurifyAllAcquiredNegativeKarma(Hero);

    /// <summary>The game is closed and goes on: the curse is still there, and ends then.</summary>
    void Return()
    {
        string[] before = Traces(Hero);
        _driver.Find<SaveLoadDataManager>().SaveRuntimeCheckpointAtGateway(immediate: true);
        _driver.Find<SaveLoadDataManager>().LoadSaveIntoRuntime();
        GameManager.Instance.StartSavedRoom();
        Rest();
        Assert.Equal(before, Traces(Hero));
        Purify();
    }

    /// <summary>A hit, a drink, a step and a fallen foe.</summary>
    void Strike()
    {
        Hero.HealthSystem.TakeDamage(Fighters.Hit(1));
        Hero.HealthSystem.Heal(1);
        if (GridRepository.Instance.GetGridInDirection(Hero.ThisGrid, Direction.Up) is { IsWalkable: true } next)
            Hero.PerformMoveAction(next);
        if (GameManager.Instance.CurrentRoom?.SpawnedEnemies.FirstOrDefault(foe => !foe.IsDie) is { } foe)
            foe.HealthSystem.TakeDamage(Fighters.Hit(100_000, Hero));
        _driver.Run(0.3f);
    }

    void Rest()
    {
        _driver.Run(0.6f);
        Hero.HealthSystem.RestoreFullHealth();
    }

    /// <summary>
    /// Values are rounded to three decimals, so tiny float errors from adding and removing a bonus
    /// don't count as traces.
    /// </summary>
    string[] Traces(Player hero) =>
        [
            .. global::Traces.Of(hero, countsComponents: false).Select(trace => $"{trace.Name} {trace.Value:0.###}"),
            $"foes {_karma.Enemies.Factors}",
            $"elites {_karma.ShouldForceEliteSpawn(0)}",
            .. Enum.GetValues<KarmaNegativeFlag>()
                .Where(flag => KarmaNegativeRuntimeState.IsActive(hero, flag))
                .Select(flag => $"{flag}"),
            $"heard by {Hearing()} curses",
        ];

    /// <summary>How many listen to anything that lives in the game.</summary>
    int Hearing()
    {
        const BindingFlags Fields =
            BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        // The game keeps its parts to itself.
        var parts = (Dictionary<Type, object>)typeof(Game).GetField("_parts", Fields).GetValue(_driver.Game);
        // One object can be kept under several types, and Distinct counts it once. Events are read
        // from the fields that a part's own class declares, not from those of its base classes.
        return parts
            .Values.Distinct()
            .SelectMany(part => part.GetType().GetFields(Fields).Select(field => field.GetValue(part)))
            .OfType<MulticastDelegate>()
            .Sum(told =>
                told.GetInvocationList()
                    .Count(one =>
                        one.Target is WorkingCard or KarmaNegativeRuntimeState || IsOfCard(one.Target?.GetType())
                    )
            );
    }

    /// <summary>Cards listen through methods inside their own.</summary>
    static bool IsOfCard(Type type) =>
        type is not null && (type.IsSubclassOf(typeof(KarmaCardEffect)) || IsOfCard(type.DeclaringType));

    public sealed class PlainGain : KarmaPositiveEffect;
}
