using Engine;

/// <summary>
/// The newest wish of the player counts. Whatever he wants comes through here: a press, an intent
/// (<see cref="Intents"/>) or an errand. While the hero doesn't listen, or where a lesson forbids it, none is taken,
/// and it ends nothing. Whatever stops him calls one of these, by its cause:
/// <code>
///                                        errand   intent     step out   charge   gain   presses   deed
/// TryFollow   a press begins             ends
/// Want        he is to do something      ends     ends                  ends
///             or to use the skill        ends     ends                  is used
/// DropCharge  a press comes to nothing                                  ends
/// TrySend     he is sent, or called off  ends     ends                  ends
/// TryTap      his errand goes on
/// GiveUp      he stops by himself        ends
/// LoseWay     he is thrown elsewhere              step       ends                       step
/// Restrict    a lesson holds him                  ends       ends       ends            end
/// Halt        play is interrupted                 ends       ends       ends     ends   end       ends
/// Interrupt   the same, for good         ends     ends       ends       ends     ends   end       ends
/// </code>
/// A step out is an intent that leads out of the red: <see cref="Intents.TryDecide"/> says what takes its place. None
/// of these takes back that it spares him (<see cref="Flight"/>). The gain is what steps and blows have added to the
/// charge. Something else that can wait gets a column here.
/// </summary>
sealed class Wishes
{
    readonly PlayerController _steering;
    readonly Intents _intents;
    readonly Errands _errands;

    public Wishes(PlayerController steering)
    {
        _steering = steering;
        _intents = new(steering);
        _errands = new(steering);
    }

    public IIntents Intents => _intents;

    public IErrands Errands => _errands;

    SkillCharge Skill => _steering.Skill;

    /// <summary>Call it in each step. The hero does in the same one what his errand decides.</summary>
    public void GoOn()
    {
        _errands.GoOn();
        _intents.CarryOut();
    }

    /// <summary>
    /// Call it when a press begins, or begins to charge. It may still become anything, so only the errand ends. False
    /// if the press doesn't count: then what was held before goes on, and so does an errand.
    /// </summary>
    public bool TryFollow(Press press)
    {
        if (_steering.Listens && _steering.Allowed.Permits(press.HeldWay))
        {
            _errands.End();
            return true;
        }
        // It doesn't count afterwards either, or the hero would step by himself. But where only a lesson forbids the
        // way in which he would charge, a click may still lead him on another one.
        if (!_steering.Listens || !press.IsClick)
            press.Spend(SpentBy.Refusal);
        return false;
    }

    /// <summary>Does what comes of a press that is over.</summary>
    public void End(Press press, PressEnd end)
    {
        Action? follow = end switch
        {
            PressEnd.Nothing => null,
            PressEnd.Done => DropCharge,
            PressEnd.Tap => () => Take(press.WishOf(_steering)),
            PressEnd.Skill => () => Want(new BufferedSkill(_steering.Hero.Direction, press.Glance)),
            PressEnd.EndOfBlows => EndBlows,
            PressEnd.Fizzle => FizzleOut,
        };
        follow?.Invoke();
    }

    /// <summary>
    /// Takes an intent in place of all that the hero was to do. Of those that wait, <see cref="Intents.TryDecide"/>
    /// says which stay.
    /// </summary>
    public void Want(BufferedIntent intent)
    {
        if (!_steering.Listens || !_steering.Allowed.Permits(intent))
        {
            TellRefusal();
            return;
        }
        _errands.End();
        _errands.Barrier.Forget();
        bool isTaken = _intents.TryDecide(intent);
        _steering.Flight.Note();
        if (isTaken && intent.UsesCharge)
            Skill.LetGo();
        else
            DropCharge();
    }

    public void DropCharge() => Skill.BreakOff();

    /// <summary>
    /// Sends the hero off, in place of all that he was to do. For no errand he only stops. False if the player may do
    /// neither now.
    /// </summary>
    public bool TrySend(Errand? errand)
    {
        if (!_steering.Listens || !_errands.MayBegin(errand))
        {
            TellRefusal();
            return false;
        }
        _errands.End();
        DropCharge();
        if (!_intents.LeadsOutOfRed)
            _intents.Forget();
        if (errand is null)
        {
            _errands.Barrier.Forget();
            return true;
        }
        _errands.Begin(errand);
        _steering.Flight.Note();
        return true;
    }

    /// <summary>
    /// Taps on that cell beside him, as a key does, since his errand leads there. False if a lesson forbids it.
    /// </summary>
    public bool TryTap(Grid next, Glance glance) =>
        TryDo(next, way => _intents.TryDecide(new SentTap(next, way, glance)));

    /// <summary>
    /// Lets the hero do something towards that cell for his errand. False if a lesson forbids that way. One that waits
    /// for it hears of it, as of a key.
    /// </summary>
    public bool TryDo(Grid next, Action<Direction> deed)
    {
        if (!_steering.Listens || _steering.Hero.ThisGrid is not { } cell)
            return false;
        Direction way = DirUtil.WayTo(cell, next);
        if (!_steering.Allowed.Permits(way))
            return false;
        if (_steering.Allowed.Way is not null)
            Game.Own<ScreenPresses>().TellSent(way);
        deed(way);
        return true;
    }

    /// <summary>
    /// Call it when the hero stops on his way, to spare the player a mistake or since he can't go on.
    /// </summary>
    public void GiveUp() => _errands.End();

    /// <summary>
    /// Call it when the hero has been thrown elsewhere: the steps of the player led on from where he stood. An errand
    /// finds its way from there.
    /// </summary>
    public void LoseWay()
    {
        _steering.HeldPresses.ForgetSteps();
        _intents.ForgetSteps();
    }

    /// <summary>
    /// Call it when a lesson allows less than before: what was pressed until then wasn't meant for it. The hero ends
    /// his blow, and his errand waits.
    /// </summary>
    public void Restrict()
    {
        _steering.HeldPresses.Forget();
        _intents.Forget();
        DropCharge();
    }

    public void Interrupt()
    {
        _errands.End();
        Halt();
    }

    /// <summary>A hero who was sent somewhere goes on as soon as he can.</summary>
    public void Halt()
    {
        _steering.HeldPresses.Forget();
        _intents.Forget();
        Skill.Forget();
        Player hero = _steering.Hero;
        if (_steering.Locks.IsDead)
            hero.CancelCurrentAction();
        // Ice carries him on.
        else if (!hero.MoveSystem.isIceSlipping)
            hero.CancelCurrentActionAndIdle(false, true);
    }

    void Take(IWish? wish)
    {
        if (wish is null)
            TrySend(null);
        else
            wish.TakeBy(this);
    }

    void EndBlows()
    {
        Game.Own<HeroBlows>().Note();
        DropCharge();
    }

    void FizzleOut()
    {
        // Before the charge ends, since he shows how far it was.
        _steering.Hero.FizzleOut();
        DropCharge();
        // The player may have meant a step.
        Game.Own<Sight>().ExpectStep();
    }

    void TellRefusal() => _steering.Told?.Invoke(_steering.Listens ? "a lesson forbids it" : "he doesn't listen now");
}
