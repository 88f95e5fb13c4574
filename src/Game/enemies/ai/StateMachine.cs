using System.Collections;
using Engine;

/// <summary>
/// Decides what an enemy does, by moving through a graph of states that its template names. Its enemy calls it in each
/// step. While an action runs, no decisions are made.
/// </summary>
public class StateMachine : Component
{
    const float SlowestMove = 0.01f;

    public required AiStats aiStats;

    /// <summary>The state that it enters whenever it wakes up.</summary>
    public StateSO? initialState;

    /// <summary>A transition to this state means that nothing changes.</summary>
    public StateSO? remainState;

    readonly float[] _timers = new float[(int)ActionTimer.Total];
    readonly List<double> _napEnds = [];
    Routine? _sequence;
    int _disableRequests,
        _lockRequests;
    bool _isLocked;

    /// <summary>Null while it sleeps.</summary>
    public StateSO? currentState { get; private set; }

    /// <summary>In game time.</summary>
    public double StateEnterTime { get; private set; }
    public float StateElapsedTime => currentState is null ? 0 : (float)(Clock.Time - StateEnterTime);

    public bool IsActiveAI { get; private set; }
    public AIBlackboard blackBoard => field ??= Object.Need<AIBlackboard>();

    /// <summary>The enemy that it controls.</summary>
    public Character Owner
    {
        get => field ??= Object.Need<Character>();
        private set;
    }

    /// <summary>Only enemies have a state machine.</summary>
    internal Enemy Enemy => (Enemy)Owner;

    public int AiSightRange => GameManager.Instance.Mode?.FoeSightRange ?? aiStats.sightRange;

    /// <summary>Resets everything for a new life. The enemy sleeps until somebody wakes it.</summary>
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
        // Null if the new state has put the enemy to sleep, such as by an attack that kills it.
        currentState?.UpdateState(this);
    }

    /// <summary>
    /// Whether the enemy may think, or use its automatic attacks. Enemies wait for the hero's first move, and in the
    /// tutorial for their turn.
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

    /// <summary>
    /// Puts the enemy to sleep. Calls are counted: it only wakes after as many calls of <see cref="OnEnableAI"/>.
    /// </summary>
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
        // The state that would have brought a vanished enemy back is over.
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

    /// <summary>Wakes the enemy, no matter how often it was put to sleep.</summary>
    internal void WakeFully()
    {
        _disableRequests = 0;
        OnEnableAI();
    }

    /// <summary>
    /// Puts the enemy to sleep for this many seconds, even if its room is switched off and on meanwhile.
    /// </summary>
    public void OnDisableAiTime(float time)
    {
        OnDisableAI();
        _napEnds.Add(Clock.Time + time);
    }

    /// <summary>
    /// Keeps the enemy in its state. Calls are counted, like those of <see cref="OnDisableAI"/>, but an enemy that
    /// wakes up is free again, however many there were.
    /// </summary>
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

    /// <summary>
    /// The enemy makes no decisions from true until false, which also stops the routine of <see cref="RunAction"/>.
    /// </summary>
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
    /// Runs an action that takes some time. It must end with a call of <see cref="SetActionInProgress"/>, by itself or
    /// by an attack that it begins, or the enemy stands still for good. Anything else that ends the action also stops
    /// this routine, so it must undo its changes in `finally`.
    /// </summary>
    public void RunAction(IEnumerator steps)
    {
        SetActionInProgress(false);
        SetActionInProgress(true);
        _sequence = Run(steps);
    }

    /// <summary>The enemy makes no decisions for this many seconds.</summary>
    public void SetWaitTimer(float time) => _timers[(int)ActionTimer.WaitDelay] = time;

    public ref float TimerOf(ActionTimer timer) => ref _timers[(int)timer];

    public float GetMoveDelayTime() => aiStats.moveDelayTime / Math.Max(SlowestMove, Owner.MoveSpeed);

    /// <summary>Enters that state. If the enemy is already in it, the state starts again.</summary>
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
    /// The action's routine ends when this component is switched off. Without this, the enemy would later wait forever
    /// for it to finish.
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
    /// <summary>Counts up while the enemy patrols.</summary>
    PatrolAction = 0,

    /// <summary>Counts down.</summary>
    WaitDelay = 1,

    /// <summary>The number of timers.</summary>
    Total = 2,
}
