using System.Collections;
using Engine;

/// <summary>When an enemy begins to think, and each step from then on.</summary>
public partial class Enemy
{
    const float EntranceSeconds = 1;
    const string SpawnState = "Spawn";

    bool _isMet;

    /// <summary>Decides what the enemy does.</summary>
    public StateMachine aiMachine => field ??= Object.Need<StateMachine>();

    /// <summary>False for enemies of lessons, who wait for their turn.</summary>
    public bool PrefabAiEnabledOnStart => !IsTutorialEnemy;
    protected virtual bool IsTutorialEnemy => false;

    /// <summary>An enemy looks around for a moment after each step.</summary>
    protected override float SecondsBetweenSteps => 0.03f;

    /// <summary>
    /// Changes nothing: an enemy that shall sleep is told so by <see cref="SetAIEnabled"/> after it was initialized.
    /// </summary>
    public void PrepareAIForSpawn(bool enableAI) { }

    /// <summary>Counted: see <see cref="StateMachine.OnDisableAI"/>.</summary>
    public void SetAIEnabled(bool enabled)
    {
        if (enabled)
            aiMachine.OnEnableAI();
        else
            aiMachine.OnDisableAI();
    }

    /// <summary>Plays its entrance. After that it thinks, unless somebody else holds it still.</summary>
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

    /// <summary>Plays its change into another form.</summary>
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
        // What stands behind a closed wall keeps its secret.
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
