using Engine;

/// <summary>
/// Turns presses into what a hero does. Each station on their way has a class:
/// <list type="number">
/// <item>
/// <see cref="HeldKeys"/> begin a <see cref="Press"/>, and end it; so do <see cref="ScreenPresses"/> for the pad
/// (<see cref="VirtualController"/>), swipes (<see cref="SwipeInputDetector"/>) and the mouse
/// (<see cref="FloorPresses"/>).
/// </item>
/// <item>
/// <see cref="HeldPresses"/>: the newest one that is down counts, and the hero charges his skill by it
/// (<see cref="SkillCharge"/>). When it ends, <see cref="PressEnds"/> say whether that is a tap, the skill or nothing.
/// </item>
/// <item>
/// <see cref="Wishes"/>: the newest counts, and ends whatever the player has wanted before.
/// </item>
/// <item>
/// <see cref="Intents"/>: a tap or a skill waits until the hero is free. Each kind has a class, a
/// <see cref="BufferedIntent"/>.
/// </item>
/// <item><see cref="Taps"/>: what is on the cell ahead makes a tap a step, a blow or a touch.</item>
/// </list>
/// A click means a place or a foe. <see cref="ClickReader"/> has found out where it was, and
/// <see cref="ClickMeaning"/> what it means. Unless that is a single step, the hero goes on an <see cref="Errand"/>,
/// which taps at each cell.
/// </summary>
/// <remarks>
/// Fights are quicker than hands. So each press comes with a <see cref="Glance"/>, which tells what the player can have
/// seen when he decided on it. Steps out of the red come before all else: <see cref="StepsOut"/> lists who sees to
/// that.
/// <para>A press that comes to nothing was dropped at one of these places on its way:</para>
/// <list type="bullet">
/// <item>
/// <see cref="FloorPresses"/>: the mouse doesn't steer there now, or there is no floor. <see cref="ScreenPresses"/>:
/// another finger was on the screen.
/// </item>
/// <item>
/// <see cref="HeldPresses.Begin"/>: the hero is locked (<see cref="InputLocks"/>), a lesson forbids that way
/// (<see cref="Allowed"/>), or the next press came so soon that this one was a slip.
/// </item>
/// <item>
/// <see cref="PressEnds"/>: it was too long for a tap, and too short for the skill, or a newer press has come and gone
/// since it began.
/// </item>
/// <item><see cref="Errands.Begin"/>: the hero was locked when a click was to send him, or a lesson keeps him.</item>
/// <item>
/// <see cref="Intents"/>: it came earlier in a blow or step than the player has chosen in the settings
/// (<see cref="InputBufferSettings"/>), the hero has to leave the red first, a newer one took its place, a lesson
/// forbids that kind of action, an earlier step of the same way out of the red has failed, or it would only have led
/// past a safe cell and on through the red.
/// </item>
/// <item><see cref="Taps"/>: the hero stops before red and food, and strikes the air where a foe has just gone.</item>
/// </list>
/// </remarks>
public sealed partial class PlayerController : Component
{
    /// <summary>Whether presses counted in the last step.</summary>
    bool _listened = true;

    public SkillCharge Skill => field ??= new(Hero);

    /// <summary>
    /// False once the room has no living foe any more. Then nobody means to strike or to charge. True where no room
    /// counts the foes.
    /// </summary>
    internal static bool MayFight => GameManager.Instance.CurrentRoom is not { HasLivingEnemies: false };

    internal Player Hero => field ??= Object.Need<Player>();
    internal HeldKeys Keys => field ??= new(this);
    internal HeldPresses HeldPresses => field ??= new(this);
    internal PressEnds PressEnds => field ??= new(this);
    internal Wishes Wishes => field ??= new(this);
    internal Intents Intents => field ??= new(this);
    internal Taps Taps => field ??= new(this);
    internal Errands Errands => field ??= new(this);
    internal Flight Flight => field ??= new(this);
    internal InputLocks Locks => field ??= new(this);
    internal Allowed Allowed { get; private set; }

    /// <summary>Whether presses of any kind count now. Nobody steers a hero who slides over ice.</summary>
    internal bool Listens => !Locks.AreShut && !IsSlipping;

    bool IsSlipping => Hero.MoveSystem.isIceSlipping;

    /// <summary>Forgets presses, decisions and charges, and ends what the hero does.</summary>
    public void FlushInputsAndActions() => Interrupt(keepsErrand: false);

    /// <summary>
    /// Like <see cref="FlushInputsAndActions"/>, but a hero who was sent somewhere goes on as soon as he can.
    /// </summary>
    public void Halt() => Interrupt(keepsErrand: true);

    protected override void Enabled()
    {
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
        // He does in the same step what these two decide, and charges only if nothing is due.
        HeldPresses.Flee();
        Errands.GoOn();
        Intents.CarryOut();
        HeldPresses.Charge();
    }

    protected override void LateUpdate() => Flight.TellFoes();

    void Interrupt(bool keepsErrand)
    {
        HeldPresses.Forget();
        Wishes.Interrupt(keepsErrand);
        if (Locks.IsDead)
            Hero.CancelCurrentAction();
        else if (!IsSlipping)
            Hero.CancelCurrentActionAndIdle(false, true);
    }
}
