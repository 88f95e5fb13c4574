using Engine;

/// <summary>
/// Turns presses into what a hero does. Each station on their way has a class:
/// <list type="number">
/// <item>
/// <see cref="HeldKeys"/> begin a <see cref="Press"/>, and end it; so do <see cref="ScreenPresses"/> for the pad
/// (<see cref="PadKey"/>), swipes (<see cref="SwipeInputDetector"/>) and the mouse (<see cref="MousePresses"/>).
/// </item>
/// <item>
/// <see cref="HeldPresses"/>: the newest one that is down counts, and the hero charges his skill by it
/// (<see cref="SkillCharge"/>). When it ends, <see cref="PressEnds"/> say whether that is a tap, the skill or nothing.
/// </item>
/// <item>
/// <see cref="Wishes"/>: the newest counts, and ends whatever the player has wanted before.
/// </item>
/// <item>
/// <see cref="Errands"/>: a click means a place or a foe (<see cref="ClickMeaning"/>). So the hero goes there by
/// himself, and taps at each cell.
/// </item>
/// <item>
/// <see cref="Intents"/>: a tap waits until the hero is free, and a skill for the next step. Each kind has a class, a
/// <see cref="BufferedIntent"/>.
/// </item>
/// <item><see cref="Taps"/>: what is on the cell ahead makes a tap a step, a blow or a touch.</item>
/// </list>
/// A press that comes to nothing was dropped at one of them. Each says why, at the place where it does so. Whether
/// presses count at all, <see cref="InputLocks"/> say, and <see cref="Allowed"/> what a lesson leaves of them.
/// </summary>
/// <remarks>
/// Fights are quicker than hands. So each press comes with a <see cref="Glance"/>, which tells what the player can have
/// seen when he decided on it. Steps out of the red come before all else: <see cref="StepsOut"/> lists who sees to
/// that.
/// </remarks>
public sealed partial class PlayerController : Component
{
    /// <summary>Whether presses counted in the last step.</summary>
    bool _listened = true;

    public SkillCharge Skill => field ??= new(Hero);

    /// <summary>
    /// False once the room has no living foe any more. Then nobody means to strike or to charge. True where there is no
    /// room. The room doesn't count all: it is clear without those from a secret corner, or of the practice.
    /// </summary>
    internal static bool MayFight =>
        GameManager.Instance.CurrentRoom is not { HasLivingEnemies: false } || CombatTargets.AreFighting;

    /// <summary>
    /// Told in a few words what becomes of each press, wherever one may end. Developers read it in the log, and "Soak
    /// --meant --list" writes it beside each press that has gone astray.
    /// </summary>
    public Action<string>? Told { get; set; }

    /// <summary>Whether presses of any kind count now. Nobody steers a hero who slides over ice.</summary>
    public bool Listens => !Locks.AreShut && !Hero.MoveSystem.isIceSlipping;

    internal Player Hero => field ??= Object.Need<Player>();
    internal HeldKeys Keys => field ??= new(HeldPresses);
    internal HeldPresses HeldPresses => field ??= new(this);
    internal PressEnds PressEnds => field ??= new(this);
    internal Wishes Wishes => field ??= new(this);
    internal IIntents Intents => Wishes.Intents;
    internal Taps Taps => field ??= new(Hero);
    internal IErrands Errands => Wishes.Errands;
    internal Flight Flight => field ??= new(this);
    internal InputLocks Locks => field ??= new(this);
    internal Allowed Allowed { get; private set; }

    /// <summary>Forgets presses, intents and charges, and ends what the hero does.</summary>
    public void FlushInputsAndActions() => Wishes.Interrupt();

    /// <summary>
    /// Like <see cref="FlushInputsAndActions"/>, but a hero who was sent somewhere goes on as soon as he can.
    /// </summary>
    public void Halt() => Wishes.Halt();

    protected override void Enabled()
    {
        if (CheatSettings.EnableCheatMenu)
            Told ??= static words => Log.Info($"[press] {words}");
        Keys.Listen();
        Locks.Listen();
        Skill.Listen();
    }

    protected override void Disabled()
    {
        Keys.StopListening();
        FlushInputsAndActions();
        HeldPresses.Leave();
        Locks.StopListening();
        Skill.StopListening();
    }

    protected override void Update()
    {
        bool listened = _listened;
        _listened = Listens;
        if (!_listened)
        {
            if (listened)
                FlushInputsAndActions();
            return;
        }
        // Whoever holds a key through an introduction or a popup waits for the charge, and doesn't press anew.
        if (!listened && HeldPresses.Now is null)
            HeldPresses.Resume();
        // He does in the same step what is decided first, and charges only if nothing is due.
        Flight.StepAtOnce();
        Wishes.GoOn();
        HeldPresses.Charge();
    }

    protected override void LateUpdate() => Flight.NoteArrival();
}
