using Engine;

/// <summary>Decides what an enemy does next.</summary>
public partial class StateMachine : Component
{
    int _disableRequests;

    public AIBlackboard? blackBoard => Object.Get<AIBlackboard>();
    public bool isActiveAI { get; private set; } = true;

    /// <summary>Awake again, whoever had put it to sleep in its last life.</summary>
    public void Initialize(Enemy enemy) => (_disableRequests, isActiveAI) = (0, true);

    /// <summary>Asked in each step, also before attacks that come by themselves.</summary>
    public bool CanProcessAIFrame() => isActiveAI;

    /// <summary>As often as it is disabled it must be enabled again.</summary>
    public void OnDisableAI()
    {
        _disableRequests++;
        isActiveAI = false;
    }

    public void OnEnableAI()
    {
        _disableRequests = Math.Max(0, _disableRequests - 1);
        isActiveAI = _disableRequests == 0;
    }

    public void OnDisableAiTime(float time)
    {
        OnDisableAI();
        After(time, OnEnableAI);
    }

    public void SetActionInProgress(bool status)
    {
        if (blackBoard is { } known) known.isActionInProgress = status;
    }
}
