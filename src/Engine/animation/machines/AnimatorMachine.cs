namespace Engine;

/// <summary>Which clips a thing plays, and what leads from one to the next. Shared by all that use it.</summary>
[Folder("animators")]
public sealed class AnimatorMachine : ContentRecord, IChecked
{
    public AnimatorParameter[] parameters = [];

    /// <summary>The first one is where it begins.</summary>
    public required AnimatorState[] states;

    /// <summary>Ways that are open from every state.</summary>
    public AnimatorTransition[] always = [];

    // A plain loop, since each blow and each hit asks, and it leaves nothing behind.
    public AnimatorState? Find(string state)
    {
        foreach (AnimatorState known in states)
            if (known.name == state)
                return known;
        return null;
    }

    public void Check(ContentCheck check)
    {
        foreach (AnimatorState state in states)
        {
            Check(check, state.transitions, nameof(states));
            if (state.speedBy is { } factor)
                CheckParameter(check, factor, nameof(states));
        }
        Check(check, always, nameof(always));
    }

    void Check(ContentCheck check, AnimatorTransition[] ways, string field)
    {
        foreach (AnimatorTransition way in ways)
        {
            if (Find(way.to) is null)
                check.Mistake($"{field}: there is no state \"{way.to}\"", field);
            foreach (AnimatorCondition condition in way.when)
                CheckParameter(check, condition.parameter, field);
        }
    }

    void CheckParameter(ContentCheck check, string name, string field)
    {
        if (!Array.Exists(parameters, known => known.name == name))
            check.Mistake($"{field}: there is no parameter \"{name}\"", field);
    }
}

public enum AnimatorParameterKind
{
    Bool,
    Int,
    Float,
    Trigger,
}

public sealed class AnimatorParameter
{
    public required string name;
    public AnimatorParameterKind kind;

    /// <summary>The value at the start; anything but 0 is "yes".</summary>
    public float value;
}

public sealed class AnimatorState
{
    public required string name;

    /// <summary>A word that several states share, such as "attack".</summary>
    public string? tag;

    /// <summary>A clip of the figure's build; left out, the state's own name.</summary>
    public string? clip;

    public float speed = 1;

    /// <summary>The parameter by which the clip's speed is multiplied.</summary>
    public string? speedBy;

    public AnimatorTransition[] transitions = [];
    public StateBehaviour[] behaviours = [];
}

public sealed class AnimatorTransition
{
    public required string to;

    /// <summary>All of them must hold.</summary>
    public AnimatorCondition[] when = [];

    /// <summary>The way opens once this part of the clip has been played: 1 is its end.</summary>
    public float? from;
}

public sealed class AnimatorCondition
{
    public required string parameter;

    /// <summary>Without any of these it must be "yes", or the trigger must have been pulled.</summary>
    public float? above,
        below,
        equals;

    /// <summary>Turns the answer around.</summary>
    public bool not;

    internal bool HoldsFor(float value)
    {
        bool holds = this is { above: null, below: null, equals: null }
            ? value != 0
            : (above is null || value > above)
                && (below is null || value < below)
                && (equals is null || value == equals);
        return holds != not;
    }
}

/// <summary>
/// Something that happens whenever a state is entered or left. All that use the machine share it, so it must remember
/// nothing.
/// </summary>
public abstract class StateBehaviour
{
    public virtual void Entered(Animator animator, AnimatorState state) { }

    public virtual void Left(Animator animator, AnimatorState state) { }
}
