namespace Engine;

/// <summary>Plays the clips of a figure by states. Code sets parameters, or plays a state itself.</summary>
public sealed class Animator : Component, IAnimated
{
    /// <summary>A transition may open this much early, since sums of steps are rounded.</summary>
    const float Rounding = 1e-4f;

    public required AnimatorMachine machine;

    /// <summary>
    /// The figure on this object or below it, unless the file names another. Without one, only the states change.
    /// </summary>
    public Figure? figure;

    /// <summary>
    /// Clips of this figure that are played in place of those of the machine, such as "shoot" for "attack".
    /// </summary>
    public Dictionary<string, string> clips = [];

    // A parameter that a developer has just added to the file is missing here until the animator begins anew.
    readonly Dictionary<string, float> _values = [];
    readonly Dictionary<string, Action<ClipEvent>> _words = [];
    AnimatorState? _state;

    /// <summary>Like <see cref="clips"/>, but set by code while the game runs. <see cref="Rebind"/> keeps it.</summary>
    public IReadOnlyDictionary<string, string> Replaced { get; set; } = new Dictionary<string, string>();

    public AnimatorState State => _state ??= machine.states[0];
    public bool IsFrozen { get; set; }
    public float Speed { get; set; } = 1;

    /// <summary>Seconds of the clip that is playing, at speed 1.</summary>
    public float Length => figure?.Pose.Clip?.Length ?? 0;

    /// <summary>The part of the clip that was played, up to 1; of a loop, that of its newest round.</summary>
    public float Progress => figure?.Pose is { Clip: { } clip } pose ? pose.Time / clip.Length : 1;

    public event Action<AnimatorState>? Entered;

    public bool HasParameter(string name) => _values.ContainsKey(name);

    public bool HasState(string name) => machine.Find(name) is not null;

    public bool GetBool(string name) => Get(name) != 0;

    public int GetInt(string name) => (int)Get(name);

    public void SetBool(string name, bool value) => Set(name, value ? 1 : 0);

    public void SetInt(string name, int value) => Set(name, value);

    public void SetFloat(string name, float value) => Set(name, value);

    public void SetTrigger(string name) => Set(name, 1);

    public void ResetTrigger(string name) => Set(name, 0);

    /// <summary>Calls this whenever a clip raises the word. A later call for the same word replaces it.</summary>
    public void On(string word, Action call) => _words[word] = _ => call();

    /// <summary>For a word that comes with a number.</summary>
    public void On(string word, Action<float> call) => _words[word] = said => call(said.Value);

    /// <summary>For a word that comes with more than a number.</summary>
    public void On(string word, Action<ClipEvent> call) => _words[word] = call;

    /// <summary>
    /// Enters a state from a part of its clip on, even if it is playing already. False when there is no such state.
    /// </summary>
    public bool Play(string state, float from = 0)
    {
        if (machine.Find(state) is not { } next)
        {
            Log.Warning($"[animator] {Object} has no state \"{state}\"");
            return false;
        }
        Enter(next, from);
        return true;
    }

    /// <summary>
    /// Takes the transition that the parameters allow now. Each step does the same; this is for callers who can't wait
    /// for it.
    /// </summary>
    public void FollowTransitions()
    {
        AnimatorTransition? way = FirstOpen(machine.always);
        // It has led here already. As long as it is open, those below it in the list don't count.
        if (way?.to == State.name)
            way = null;
        way ??= FirstOpen(State.transitions);
        if (way is null)
            return;
        foreach (AnimatorCondition condition in way.when)
            if (IsTrigger(condition.parameter))
                _values[condition.parameter] = 0;
        Play(way.to);
    }

    /// <summary>Back to the first state with all parameters as the file sets them.</summary>
    public void Rebind()
    {
        _values.Clear();
        foreach (AnimatorParameter parameter in machine.parameters)
            _values[parameter.name] = parameter.value;
        Enter(machine.states[0], 0);
    }

    protected override void Created()
    {
        figure ??= Object.GetInChildren<Figure>(alsoInactive: true);
        if (figure is not null)
            figure.IsDriven = true;
        if (clips.Count > 0)
            Replaced = clips;
    }

    protected override void Enabled()
    {
        if (figure is not null)
            figure.Raised += Hear;
        Game.Animators.Add(this);
        Rebind();
    }

    protected override void Disabled()
    {
        if (figure is not null)
            figure.Raised -= Hear;
        Game.Animators.Remove(this);
        (IsFrozen, Speed) = (false, 1);
        // The next life begins without leaving the last state of this one.
        _state = null;
    }

    void IAnimated.Step()
    {
        if (IsFrozen)
            return;
        FollowTransitions();
        if (figure is not { HasJustBegun: false })
            return;
        float factor = State.speedBy is { } parameter ? _values.GetValueOrDefault(parameter, 1) : 1;
        figure.Advance(Object.Delta * Speed * State.speed * factor);
    }

    void Enter(AnimatorState next, float from)
    {
        AnimatorState? before = _state;
        _state = next;
        string clip = next.clip ?? next.name;
        figure?.Play(Replaced.GetValueOrDefault(clip, clip), from);
        if (before is not null)
            foreach (StateBehaviour behaviour in before.behaviours)
                behaviour.Left(this, before);
        foreach (StateBehaviour behaviour in next.behaviours)
            behaviour.Entered(this, next);
        Entered.Tell(next, "animation", this);
    }

    AnimatorTransition? FirstOpen(AnimatorTransition[] ways)
    {
        foreach (AnimatorTransition way in ways)
            if ((way.from is null || Progress >= way.from - Rounding) && Hold(way.when))
                return way;
        return null;
    }

    bool Hold(AnimatorCondition[] conditions)
    {
        foreach (AnimatorCondition condition in conditions)
            if (!condition.HoldsFor(_values.GetValueOrDefault(condition.parameter)))
                return false;
        return true;
    }

    // Without a lambda, since characters ask several times a second.
    bool IsTrigger(string name)
    {
        foreach (AnimatorParameter parameter in machine.parameters)
            if (parameter.name == name)
                return parameter.kind == AnimatorParameterKind.Trigger;
        return false;
    }

    float Get(string name)
    {
        if (_values.TryGetValue(name, out float value))
            return value;
        Log.Warning($"[animator] {Object} has no parameter \"{name}\"");
        return 0;
    }

    void Set(string name, float value)
    {
        if (_values.ContainsKey(name))
            _values[name] = value;
        else
            Log.Warning($"[animator] {Object} has no parameter \"{name}\"");
    }

    void Hear(ClipEvent said)
    {
        if (_words.TryGetValue(said.Raise, out Action<ClipEvent>? call))
            call(said);
    }
}
