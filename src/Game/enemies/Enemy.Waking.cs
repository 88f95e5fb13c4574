using System.Collections;
using Engine;

/// <summary>When an enemy starts to think, and what it does in each step from then on.</summary>
public partial class Enemy
{
    const float EntranceSeconds = 1;
    const string SpawnState = "Spawn";

    bool _isMet;

    /// <summary>Decides what the enemy does.</summary>
    public StateMachine aiMachine => field ??= Object.Need<StateMachine>();

    /// <summary>False for enemies of the tutorial, which wait for their turn.</summary>
    public bool PrefabAiEnabledOnStart => !IsTutorialEnemy;
    protected virtual bool IsTutorialEnemy => false;

    /// <summary>An enemy pauses briefly after each step.</summary>
    protected override float SecondsBetweenSteps => 0.03f;

    /// <summary>
    /// Has no effect. To keep a new enemy asleep, call <see cref="SetAIEnabled"/> after it was initialized.
    /// </summary>
    public void PrepareAIForSpawn(bool enableAI) { }

    /// <summary>Calls are counted: see <see cref="StateMachine.OnDisableAI"/>.</summary>
    public void SetAIEnabled(bool enabled)
    {
        if (enabled)
            aiMachine.OnEnableAI();
        else
            aiMachine.OnDisableAI();
    }

    /// <summary>
    /// Plays the enemy's entrance. Afterwards it starts to think, unless something else keeps it asleep.
    /// </summary>
    /// <param name="defaultDuration">For figures that have no clip for it.</param>
    public void PlaySpawnEncounter(float defaultDuration)
    {
        float seconds = defaultDuration;
        if (Animator.HasState(SpawnState))
        {
            Animator.Play(SpawnState);
            seconds = Animator.Length / Animator.State.speed;
        }
        aiMachine.OnDisableAiTime(seconds);
    }

    protected virtual bool ShouldPlaySpawnEncounterOnInitialize() => true;

    /// <summary>Plays its transformation into another form.</summary>
    /// <param name="defaultSeconds">For figures that have no clip for it.</param>
    protected IEnumerator Co_PlayTransform(float defaultSeconds)
    {
        if (!Animator.HasState(CharacterAnimID.Transform))
        {
            yield return Wait.Seconds(defaultSeconds);
            yield break;
        }
        Animator.Play(CharacterAnimID.Transform);
        yield return null;
        while (Animator is { IsActive: true, State.name: CharacterAnimID.Transform, Progress: < 1 })
            yield return null;
    }

    protected override void Update()
    {
        base.Update();
        if (GameManager.Instance.InGamePlayPauseCheck())
            return;
        // Enemies in a closed secret room aren't announced.
        if (!_isMet && RoomController.IsEnemyValidCombatTarget(this))
        {
            _isMet = true;
            FirstMeeting.Tell(this);
        }
        _elite?.Step();
        aiMachine.UpdateMachine();
    }

    void BeginToThink()
    {
        _isMet = false;
        aiMachine.Initialize(this);
        if (!IsTutorialEnemy && ShouldPlaySpawnEncounterOnInitialize())
            PlaySpawnEncounter(EntranceSeconds);
        else
            aiMachine.OnDisableAI();
    }
}
