using System.Collections;
using Engine;

/// <summary>
/// The will of an enemy: a graph of states that its file names. It has no clock of its own, since its enemy calls it in
/// each step. While an action runs it doesn't decide.
/// </summary>
public class StateMachine : Component
{
    const int TrialSightRange = 20;
    const float SlowestMove = 0.01f;

    public required AiStats aiStats;

    /// <summary>Where it begins whenever it wakes.</summary>
    public StateSO? initialState;

    /// <summary>Stands for no change: a transition into it is ignored.</summary>
    public StateSO? remainState;

    readonly float[] _timers = new float[(int)ActionTimer.Total];
    readonly List<double> _napEnds = [];
    Routine? _sequence;
    int _disableRequests,
        _lockRequests;
    bool _isLocked;

    /// <summary>None while it sleeps.</summary>
    public StateSO? currentState { get; private set; }

    /// <summary>In game time.</summary>
    public double StateEnterTime { get; private set; }
    public float StateElapsedTime => currentState is null ? 0 : (float)(Clock.Time - StateEnterTime);

    public bool IsActiveAI { get; private set; }
    public AIBlackboard blackBoard => field ??= Object.Need<AIBlackboard>();

    /// <summary>The enemy that it drives.</summary>
    public Character Owner
    {
        get => field ??= Object.Need<Character>();
        private set;
    }

    /// <summary>Nobody else has a mind.</summary>
    internal Enemy Enemy => (Enemy)Owner;

    public int AiSightRange =>
        StageManager.Instance.ActiveGameMode == GameModeType.TrialOfBlasphemer ? TrialSightRange : aiStats.sightRange;

    /// <summary>A new life. It sleeps until somebody wakes it.</summary>
    public void Initialize(Character character)
    {
        StopListening();
        Owner = character;
        blackBoard.ReFreshBlackBoard(clearMemory: true);
        blackBoard.remainMoveCount = aiStats.moveCount;
        currentState = null;
        StateEnterTime = 0;
        IsActiveAI = false;
        _isLocked = false;
        _lockRequests = 0;
        _disableRequests = 0;
        Array.Clear(_timers);
        _napEnds.Clear();
        Owner.HealthSystem.OnDamaged += RememberAttacker;
    }

    /// <summary>Called in each step.</summary>
    public void UpdateMachine()
    {
        for (int i = _napEnds.Count - 1; i >= 0; i--)
            if (Clock.IsOver(_napEnds[i]))
            {
                _napEnds.RemoveAt(i);
                OnEnableAI();
            }
        if (
            currentState is not { } state
            || !CanProcessAIFrame()
            || blackBoard.isActionInProgress
            || Owner.ConditionHandler.IsHelpless
        )
            return;
        ref float wait = ref _timers[(int)ActionTimer.WaitDelay];
        if (wait > 0)
        {
            wait -= Clock.Delta;
            return;
        }
        state.CheckTransitions(this);
        currentState?.UpdateState(this);
    }

    /// <summary>
    /// Whether the enemy may think, or use attacks that come by themselves. Enemies wait for the hero's first move, and
    /// while he learns to play for their turn.
    /// </summary>
    public bool CanProcessAIFrame()
    {
        if (!IsActiveAI)
            return false;
        GameManager game = GameManager.Instance;
        if (game.CurrentRoomPhase == GameManager.RoomPhase.Entry)
            return false;
        if (SaveLoadDataManager.Instance.CurrentStage != StageType.Tutorial)
            return true;
        return game.CurrentRoomPhase == GameManager.RoomPhase.Active
            && game.CurrentRoom?.SpawnedEnemies.Contains(Enemy) == true;
    }

    /// <summary>As often as it is disabled it must be enabled again.</summary>
    public void OnDisableAI()
    {
        EndAction();
        if (++_disableRequests != 1)
            return;
        StateSO? before = currentState;
        currentState = null;
        StateEnterTime = 0;
        IsActiveAI = false;
        before?.ExitState(this);
        // The state that would have brought it back from where it has dived is over.
        Enemy.ComeBack();
    }

    public void OnEnableAI()
    {
        EndAction();
        _disableRequests = Math.Max(0, _disableRequests - 1);
        if (_disableRequests > 0)
            return;
        _isLocked = false;
        IsActiveAI = true;
        if (currentState is null)
            TransitionToState(initialState);
    }

    /// <summary>Asleep for so many seconds, also when its room is switched off and on meanwhile.</summary>
    public void OnDisableAiTime(float time)
    {
        OnDisableAI();
        _napEnds.Add(Clock.Time + time);
    }

    /// <summary>Counted, as <see cref="OnDisableAI"/>.</summary>
    public void LockTransition()
    {
        _lockRequests++;
        _isLocked = true;
    }

    public void UnLockTransition()
    {
        _lockRequests = Math.Max(0, _lockRequests - 1);
        if (_lockRequests == 0)
            _isLocked = false;
    }

    public void SetActionInProgress(bool status)
    {
        blackBoard.isActionInProgress = status;
        if (status)
            return;
        Routine? running = _sequence;
        _sequence = null;
        running?.Stop();
    }

    /// <summary>
    /// An action of several parts. Whatever ends the action ends it too; what it has changed it gives back in
    /// `finally`.
    /// </summary>
    public void RunAction(IEnumerator steps)
    {
        SetActionInProgress(false);
        SetActionInProgress(true);
        Routine started = Run(steps);
        if (!started.HasEnded)
            _sequence = started;
    }

    /// <summary>The enemy decides nothing for that many seconds.</summary>
    public void SetWaitTimer(float time) => _timers[(int)ActionTimer.WaitDelay] = time;

    public ref float TimerOf(ActionTimer timer) => ref _timers[(int)timer];

    public float GetMoveDelayTime() => aiStats.moveDelayTime / Math.Max(SlowestMove, Owner.MoveSpeed);

    /// <summary>Leads into that state. The one that the enemy is in already begins anew.</summary>
    public void TransitionToState(StateSO? nextState)
    {
        if (!IsActiveAI || _isLocked || nextState is null || nextState == remainState)
            return;
        currentState?.ExitState(this);
        currentState = nextState;
        StateEnterTime = Clock.Time;
        nextState.EnterState(this);
    }

    /// <summary>
    /// The action has ended with this component. Switched on again, the enemy would otherwise wait for its end for
    /// ever.
    /// </summary>
    protected override void Disabled() => SetActionInProgress(false);

    protected override void Destroyed() => StopListening();

    void EndAction()
    {
        SetActionInProgress(false);
        SetWaitTimer(0);
    }

    void RememberAttacker(DamageInfo hit) => blackBoard.TryRegisterAggroFromDamage(hit, Owner);

    void StopListening() => Owner.HealthSystem.OnDamaged -= RememberAttacker;
}

public enum ActionTimer
{
    /// <summary>Counts up while it wanders.</summary>
    PatrolAction = 0,

    /// <summary>Counts down.</summary>
    WaitDelay = 1,

    /// <summary>How many there are.</summary>
    Total = 2,
}
