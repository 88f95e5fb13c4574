using Engine;

/// <summary>
/// A hero whom nothing kills stands among forty tough foes, with blessings of the family that a developer scene shows.
/// </summary>
sealed class BlessedCrowd : IDisposable
{
    // Sounds end only while somebody mixes them.
    readonly SoundMixer _sound = new(isSilent: true);

    /// <param name="family">The scene that shows it.</param>
    /// <param name="isMeant">None for all of it.</param>
    public BlessedCrowd(string family, int grade = 0, Func<Bless, bool>? isMeant = null)
    {
        Driver = FlightTimes.Crowd(_sound, out Player hero);
        Hero = hero;
        hero.HealthSystem.SetCheatImmortal(true);
        foreach (Bless record in Driver.Content.Get<Template>(family).Get<BlessingGallery>().blessings)
        {
            if (isMeant?.Invoke(record) == false)
                continue;
            var blessing = new BlessInstance(record, -1);
            blessing.SetBaseGrade(grade);
            hero.currentPlayerBlesses?.AddBlessing(blessing);
        }
        hero.currentPlayerBlesses?.ReapplyAllBuffs();
    }

    public GameDriver Driver { get; }
    public Player Hero { get; }
    public RoomController Room => GameManager.Instance.CurrentRoom;

    /// <param name="before">Done before each step, and not counted.</param>
    /// <param name="counts">Asked after each step; none for all of them.</param>
    public StepTimes Measure(int seconds, Action? before = null, Func<bool>? counts = null) =>
        StepTimes.Measure(
            Driver.Game,
            seconds,
            0,
            () =>
            {
                _sound.Step(Clock.StepSeconds);
                before?.Invoke();
                Driver.Input.Begin((Driver.Game.Clock.Step + 1) / (double)Clock.StepsPerSecond);
            },
            counts
        );

    public void Dispose() => Driver.Dispose();
}
