using System.Collections;

namespace Engine;

/// <summary>
/// One ability of a scene object. Hooks come in this order: Created (once) → Enabled (each activation) → Started
/// (before the first update) → Update → LateUpdate → Disabled → Destroyed. Whoever makes an object calls its Initialize
/// between Enabled and Started.
/// </summary>
public abstract class Component : ILiving
{
    SceneObject? _object;
    List<Routine>? _routines;
    CancellationTokenSource? _lifetime;
    bool _isOn = true,
        _wasCreated;

    // Its last hook has been called, or is about to be.
    bool _isEnding;

    // It was taken off its object, which may live on.
    bool _wasRemoved;

    public SceneObject Object =>
        _object ?? throw new InvalidOperationException($"This {GetType().Name} is on no object yet.");

    public Game Game => Object.Game;
    public Clock Clock => Object.Game.Clock;
    public string Name => Object.Name;

    public bool IsAlive => !_wasRemoved && _object is { IsAlive: true };
    public int Life => _object?.Life ?? 0;

    /// <summary>Switched on by itself; it works only while its object is active too.</summary>
    public bool IsOn
    {
        get => _isOn;
        set
        {
            if (_isOn == value)
                return;
            _isOn = value;
            if (_object is not { IsActive: true })
                return;
            if (value)
            {
                MakeCreated();
                MakeEnabled();
            }
            else
                MakeDisabled();
        }
    }

    public bool IsActive { get; private set; }

    /// <summary>
    /// Cancelled when this life of the component ends, also by a restart or the pool. For tasks that nobody needs
    /// without it.
    /// </summary>
    public CancellationToken Lifetime =>
        _isEnding ? new CancellationToken(canceled: true) : (_lifetime ??= new()).Token;

    internal bool HasStarted { get; private set; }

    /// <summary>Where the lists of <see cref="SceneTree"/> hold it; -1 where they don't.</summary>
    internal int UpdatePlace = -1,
        LateUpdatePlace = -1;
    internal long EnabledInStep { get; private set; }

    /// <summary>A sequence in time that ends with this component, or when its object is switched off.</summary>
    public Routine Run(IEnumerator steps)
    {
        if (!IsActive)
            Log.Warning(
                $"[routine] {GetType().Name} of {_object} starts a routine while it is switched off; only its "
                    + "first stretch runs"
            );
        Routine routine = Game.Routines.Run(steps, this);
        if (!IsActive)
            routine.Stop();
        return routine;
    }

    /// <summary>One wait, in the time of this object's tree: real time on screens, game time in the world.</summary>
    public Routine After(float seconds, Action then) => Run(Co_After(seconds, then));

    public void StopRoutines()
    {
        if (_routines is null)
            return;
        for (int i = _routines.Count - 1; i >= 0; i--)
            // A routine that ends may have stopped others in its `finally`.
            if (i < _routines.Count)
                _routines[i].Stop();
    }

    public override string ToString() => $"{GetType().Name} of {_object?.ToString() ?? "no object"}";

    protected virtual void Created() { }

    protected virtual void Enabled() { }

    protected virtual void Started() { }

    protected virtual void Update() { }

    protected virtual void LateUpdate() { }

    protected virtual void Disabled() { }

    protected virtual void Destroyed() { }

    internal void Attach(SceneObject to) => _object = to;

    internal bool HasRoutines => _routines is { Count: > 0 };

    internal void Keep(Routine routine) => (_routines ??= []).Add(routine);

    internal void Forget(Routine routine) => _routines!.Remove(routine); // Each was kept before it began.

    internal void MakeCreated()
    {
        if (_wasCreated)
            return;
        _wasCreated = true;
        Call(static part => part.Created(), nameof(Created));
    }

    internal void MakeEnabled()
    {
        if (IsActive || !_isOn || _isEnding || _object is not { IsActive: true })
            return;
        IsActive = true;
        EnabledInStep = Game.Clock.Step;
        Game.Tree.Register(this);
        Call(static part => part.Enabled(), nameof(Enabled));
    }

    internal void MakeStarted()
    {
        HasStarted = true;
        Call(static part => part.Started(), nameof(Started));
    }

    internal void MakeUpdate() => Call(static part => part.Update(), nameof(Update));

    internal void MakeLateUpdate() => Call(static part => part.LateUpdate(), nameof(LateUpdate));

    internal virtual void MakeDisabled()
    {
        if (!IsActive)
            return;
        IsActive = false;
        Game.Tree.Unregister(this);
        Call(static part => part.Disabled(), nameof(Disabled));
        StopRoutines();
    }

    internal void MakeDestroyed()
    {
        if (_isEnding)
            return;
        _isEnding = true;
        EndLifetime();
        if (_wasCreated)
            Call(static part => part.Destroyed(), nameof(Destroyed));
    }

    /// <summary>
    /// The component was taken off its object, which lives on: references to it read as missing from now on.
    /// </summary>
    internal void MakeRemoved() => _wasRemoved = true;

    /// <summary>A component back from the pool begins anew, but for <see cref="Created"/>.</summary>
    internal void BeginLife()
    {
        HasStarted = false;
        EndLifetime();
    }

    /// <summary>
    /// Switches the component off after its drawing has failed, since each further picture would fail as well.
    /// </summary>
    internal void GiveUpDrawing(Exception problem)
    {
        Report("Draw", problem);
        IsOn = false;
    }

    private protected void Report(string hook, Exception problem) =>
        Log.Error($"[{GetType().Name}] {hook} of {_object} failed", problem);

    /// <summary>A component that fails must not end the game.</summary>
    void Call(Action<Component> hook, string name)
    {
        try
        {
            hook(this);
        }
        catch (Exception problem)
        {
            Report(name, problem);
        }
    }

    void EndLifetime()
    {
        if (_lifetime is not { } ending)
            return;
        _lifetime = null;
        // Without the game's context here, code that awaits the token goes on in the game's next step, and not in the
        // middle of this method.
        SynchronizationContext? game = SynchronizationContext.Current;
        SynchronizationContext.SetSynchronizationContext(null);
        try
        {
            ending.Cancel();
        }
        catch (AggregateException problem)
        {
            Report(nameof(Lifetime), problem);
        }
        finally
        {
            SynchronizationContext.SetSynchronizationContext(game);
        }
    }

    static IEnumerator Co_After(float seconds, Action then)
    {
        yield return Wait.Seconds(seconds);
        then();
    }
}
