using System.Collections;
using Engine;

/// <summary>Changes into its next form whenever an ally dies near it.</summary>
public sealed class EnemySoulCollector : Enemy
{
    /// <summary>In this order. It starts with the first one.</summary>
    public required Form[] forms;

    /// <summary>In cells; negative for as far as it sees.</summary>
    public int transformRadius = -1;
    public float transformFallbackDuration = 1;

    Routine? _transforming;

    public int FormIndex { get; private set; }
    public bool IsTransforming => _transforming is { HasEnded: false };

    public override bool Initialize(Grid? newGrid)
    {
        // Otherwise one that begins anew in the middle of a change would still end it.
        _transforming?.Stop();
        FormIndex = 0;
        if (!base.Initialize(newGrid))
            return false;
        Wear(0);
        Learn(0);
        return true;
    }

    protected override void Enabled()
    {
        base.Enabled();
        EventManager.Instance.OnEnemyDied += Collect;
    }

    protected override void Disabled()
    {
        EventManager.Instance.OnEnemyDied -= Collect;
        base.Disabled();
    }

    protected override void HandleDeath()
    {
        base.HandleDeath();
        _transforming?.Stop();
    }

    void Collect(Enemy fallen)
    {
        if (
            IsDie
            || IsTransforming
            || FormIndex + 1 >= forms.Length
            || GameManager.Instance.CurrentRoom?.SpawnedEnemies.Contains(fallen) != true
        )
            return;
        if (ThisGrid is not { } own || fallen.DieGrid is not { } cell)
            return;
        int radius = transformRadius >= 0 ? transformRadius : aiMachine.AiSightRange;
        if (Math.Max(Math.Abs(own.x - cell.x), Math.Abs(own.y - cell.y)) <= radius)
            _transforming = Run(Co_Transform());
    }

    IEnumerator Co_Transform()
    {
        // The attack that killed the ally may kill this enemy too.
        yield return null;
        while (aiMachine.blackBoard.isActionInProgress)
            yield return null;
        aiMachine.OnDisableAI();
        int next = FormIndex + 1;
        try
        {
            Wear(next);
            yield return Co_PlayTransform(transformFallbackDuration);
            FormIndex = next;
            Learn(next);
            aiMachine.blackBoard.ReFreshBlackBoard(clearMemory: true);
        }
        finally
        {
            if (!IsDie)
                aiMachine.OnEnableAI();
        }
        aiMachine.TransitionToState(forms[next].state);
    }

    void Wear(int form) => Renderer.picture = forms[form].picture;

    void Learn(int known)
    {
        foreach (Form form in forms)
            AttackSystem.UnRegisterAttack(AttackType.Action, form.attack);
        AttackSystem.RegisterAttack(AttackType.Action, forms[known].attack);
    }

    public sealed class Form
    {
        public required AttackData attack;
        public required Picture picture;

        /// <summary>Entered when it has reached this form. Null to continue as before.</summary>
        public StateSO? state;
    }
}
