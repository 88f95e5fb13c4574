using System.Collections;
using Engine;

/// <summary>Each ally that falls near it leads it on to its next form.</summary>
public sealed class EnemySoulCollector : Enemy
{
    /// <summary>In this order; it begins with the first.</summary>
    public required Form[] forms;

    /// <summary>In cells; less than 0 for as far as it sees.</summary>
    public int transformRadius = -1;
    public float transformFallbackDuration = 1;

    Routine? _transforming;

    public int FormIndex { get; private set; }
    public bool IsTransforming => _transforming is { HasEnded: false };

    public override bool Initialize(Grid? newGrid)
    {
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
        // The blow that felled the ally may fell this one, too.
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

        /// <summary>Begun on reaching the form. None: it thinks on.</summary>
        public StateSO? state;
    }
}
