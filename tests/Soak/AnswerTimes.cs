using System.Text.Json;
using Engine;

/// <summary>
/// A hero with every blessing of a family, among forty tough foes who fight him. He strikes all the time, with his skill
/// too, and fells one each second: what does a step cost, what stays in memory, and does all of it end when he rests?
/// </summary>
sealed class AnswerTimes : IDisposable
{
    const int Foes = 40, Side = 13, StepsBetweenBlows = 48, WarmUpSeconds = 60, SecondsToRest = 20;

    // Sounds end only while somebody mixes them.
    readonly SoundMixer _sound = new(isSilent: true);
    readonly GameDriver _driver;
    readonly Player _hero;
    readonly RoomController _room;
    readonly List<Enemy> _foes;
    int _steps;
    long _hits;

    AnswerTimes(string family, int grade)
    {
        _driver = FlightTimes.Crowd(_sound, out _hero);
        _room = GameManager.Instance!.CurrentRoom!; // Made by the crowd.
        _foes = [.. _room.SpawnedEnemies];
        foreach (Enemy foe in _foes) foe.SetAIEnabled(true);
        _hero.HealthSystem!.SetCheatImmortal(true); // Every hero has these.
        _hero.AttackSystem!.onAttackHit += (_, _) => _hits++;
        foreach (Bless record in _driver.Content.Get<Template>(family).Get<BlessingGallery>()!.blessings) // It is there for them.
        {
            var blessing = new BlessInstance(record, -1);
            blessing.SetBaseGrade(grade);
            _hero.currentPlayerBlesses?.AddBlessing(blessing);
        }
        _hero.currentPlayerBlesses?.ReapplyAllBuffs();
    }

    /// <param name="family">The scene that shows it.</param>
    public static int Measure(int seconds, string family)
    {
        bool isFine = true;
        for (int grade = 0; grade <= BlessInstance.HighestGrade; grade += BlessInstance.HighestGrade)
        {
            using var answers = new AnswerTimes(family, grade);
            isFine &= answers.Run(family, grade, seconds);
        }
        return isFine ? 0 : 1;
    }

    public void Dispose() => _driver.Dispose();

    bool Run(string family, int grade, int seconds)
    {
        Step(WarmUpSeconds, Fight);
        (long memory, int things) = (GC.GetTotalMemory(forceFullCollection: true), Things);
        _hits = 0;
        StepTimes fight = Step(seconds, Fight);
        long hits = _hits;
        (long moreMemory, int moreThings) = (GC.GetTotalMemory(forceFullCollection: true) - memory, Things - things);
        Step(SecondsToRest);
        _hits = 0;
        StepTimes rest = Step(SecondsToRest);
        Console.WriteLine(JsonSerializer.Serialize(new { family, grade, foes = Foes, seconds, hitsEachSecond = hits / seconds, fight, moreMemory, moreThings, rest, hitsAtRest = _hits }));
        return fight is { Median: < 0.5, Most: < 16 } && _hits == 0;
    }

    /// <summary>Also those that wait for their next life.</summary>
    int Things => _driver.Game.Pool.Outstanding + _driver.Game.Pool.Idle;

    Enemy Next => _foes[_steps * 7 % _foes.Count];

    StepTimes Step(int seconds, Action? before = null) => StepTimes.Measure(_driver.Game, seconds, 0, () =>
    {
        _sound.Step(Clock.StepSeconds);
        before?.Invoke();
    });

    void Fight()
    {
        AttackSystem attacks = _hero.AttackSystem!; // Every hero has one.
        if (++_steps % StepsBetweenBlows == 0) attacks.OnTargetHit(Next.HealthSystem, _hero.normalAttack!, default, default); // As above.
        if (_steps % StepsBetweenBlows == StepsBetweenBlows / 2) attacks.GenerateAttack(_hero.chargeAttack, _hero);
        if (_steps % Clock.StepsPerSecond != 0) return;
        Next.HealthSystem?.SetCurrentHealth(1, 0);
        _foes.RemoveAll(static foe => foe.IsDie);
        for (int cell = _steps % (Side * Side); _foes.Count < Foes; cell = (cell + 1) % (Side * Side))
            if (_driver[cell % Side, cell / Side] is { } free && !free.HasMainObject()) _foes.Add(FlightTimes.Bring(_driver, _room, free.x, free.y));
    }
}
