/*
 * Measures the same fight twice, with blessings of grade 0 and of the highest grade, each in a
 * crowd of its own. Run warms up, fights, waits and then watches the rest, handing Fight to the
 * crowd as work done before each step and left out of the step times. Fight is driven by _steps,
 * which runs on from the warm-up into the measured fight, while _hits is set back before each
 * count.
 */
using System.Text.Json;
using Engine;

/// <summary>
/// A hero with every blessing of a family, among forty tough foes who fight him. He strikes all the time, with his
/// skill too, and fells one each second: what does a step cost, what stays in memory, and does all of it end when he
/// rests?
/// </summary>
sealed class AnswerTimes : IDisposable
{
    const int Side = 13,
        StepsBetweenBlows = 48,
        WarmUpSeconds = 60,
        SecondsToRest = 20;

    readonly BlessedCrowd _crowd;
    readonly List<Enemy> _foes;
    readonly int _most;
    int _steps;
    long _hits;

    AnswerTimes(string family, int grade)
    {
        _crowd = new BlessedCrowd(family, grade);
        // A list of its own, because Fight removes and adds foes in it.
        _foes = [.. _crowd.Room.SpawnedEnemies];
        _most = _foes.Count;
        foreach (Enemy foe in _foes)
            foe.SetAIEnabled(true);
        _crowd.Hero.AttackSystem.onAttackHit += (_, _) => _hits++;
    }

    /// <param name="family">The scene that shows it.</param>
    [Trial(
        "--answers",
        "measures what a step costs with all blessings of a family at once, and whether they come to rest"
    )]
    public static int Measure(int seconds, string scene = "scene-blessings-blows")
    {
        bool isFine = true;
        // Gives two passes, 0 and the highest grade, and ends only because that grade is above
        // zero.
        for (int grade = 0; grade <= BlessInstance.HighestGrade; grade += BlessInstance.HighestGrade)
        {
            using var answers = new AnswerTimes(scene, grade);
            // The second grade is played and reported even when the first has failed.
            isFine &= answers.Run(scene, grade, seconds);
        }
        return isFine ? 0 : 1;
    }

    public void Dispose() => _crowd.Dispose();

    bool Run(string family, int grade, int seconds)
    {
        // Pools and caches fill during this fight, so the figures taken next are a baseline to
        // which later growth can be compared.
        _crowd.Measure(WarmUpSeconds, Fight);
        (long memory, int things) = (GC.GetTotalMemory(forceFullCollection: true), Things);
        _hits = 0;
        StepTimes fight = _crowd.Measure(seconds, Fight);
        // Kept aside because the counter is reset for the rest. The report divides it by the
        // seconds in whole numbers, so seconds must not be zero.
        long hits = _hits;
        (long moreMemory, int moreThings) = (GC.GetTotalMemory(forceFullCollection: true) - memory, Things - things);
        // Whatever is still under way may end in these 20 seconds. Only hits in the 20 seconds
        // after them count against the blessings.
        _crowd.Measure(SecondsToRest);
        _hits = 0;
        StepTimes rest = _crowd.Measure(SecondsToRest);
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    family,
                    grade,
                    foes = _most,
                    seconds,
                    hitsEachSecond = hits / seconds,
                    fight,
                    moreMemory,
                    moreThings,
                    rest,
                    hitsAtRest = _hits,
                }
            )
        );
        // By now _hits holds the hits at rest. Memory, things and the step times at rest are only
        // reported and don't decide the result.
        return fight is { Median: < 0.5, Most: < 16 } && _hits == 0;
    }

    /// <summary>Also those that wait for their next life.</summary>
    int Things => _crowd.Driver.Game.Pool.Outstanding + _crowd.Driver.Game.Pool.Idle;

    /// <summary>
    /// Depends on _steps alone, so it stays the same foe within a step while the list is unchanged.
    /// With 40 foes, step 48 gives 336 % 40 = 16 and step 96 gives 672 % 40 = 32.
    /// </summary>
    Enemy Next => _foes[_steps * 7 % _foes.Count];

    void Fight()
    {
        Player hero = _crowd.Hero;
        AttackSystem attacks = hero.AttackSystem;
        // The counter is raised here on every call, and the tests below use the raised value.
        // Blows fall on steps 48, 96 and so on, skills halfway between on 24, 72 and so on.
        if (++_steps % StepsBetweenBlows == 0)
            attacks.OnTargetHit(Next.HealthSystem, hero.normalAttack, default, default);
        if (_steps % StepsBetweenBlows == StepsBetweenBlows / 2)
            attacks.GenerateAttack(hero.chargeAttack, hero);
        if (_steps % Clock.StepsPerSecond != 0)
            return;
        // Leaves the foe one point of health, so that a later hit can fell him. He is taken from
        // the list in a later second, once he has died.
        Next.HealthSystem?.SetCurrentHealth(1, 0);
        _foes.RemoveAll(static foe => foe.IsDie);
        // Walks the 13 by 13 cells from a start that shifts with the steps, and wraps at the end.
        // Cell 30 is x = 30 % 13 = 4 and y = 30 / 13 = 2. It stops only when the crowd is full
        // again, so there must be enough free cells.
        for (int cell = _steps % (Side * Side); _foes.Count < _most; cell = (cell + 1) % (Side * Side))
            if (_crowd.Driver[cell % Side, cell / Side] is { } free && !free.HasMainObject())
                _foes.Add(FlightTimes.Bring(_crowd.Driver, _crowd.Room, free.x, free.y));
    }
}
