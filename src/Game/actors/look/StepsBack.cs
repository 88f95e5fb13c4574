using Engine;

/// <summary>
/// In a crowd, a foe that does nothing is drawn darker. So whoever is about to strike stands out by his own colours and
/// his rim of light, and is drawn before those who stand below him.
/// </summary>
public sealed class StepsBack : Component
{
    /// <summary>Lies over his colours in the densest crowd.</summary>
    public Color shade = Color.Parse("#a8a0c8");

    /// <summary>The part of the way there that he takes in a second.</summary>
    public float perSecond = 6;

    float _part;
    bool _isInFront;

    Enemy Foe => field ??= Object.Need<Enemy>();

    /// <summary>Nobody overlooks a boss or a giant.</summary>
    bool IsLarge => Foe is EnemyBoss or not { data.gridSize: { x: 1, y: 1 } };

    protected override void Enabled() => Show(0);

    protected override void LateUpdate()
    {
        // While time stands still, a veil may have raised him.
        if (Clock.Delta == 0)
            return;
        float crowding = IsLarge ? 0 : GameManager.Instance.ActivePlayer?.Crowding ?? 0;
        bool strikes = Foe.Renderer.outlineWidth > 0;
        StepForward(strikes && crowding > 0);
        // Disciples have colours of their own, so that nobody takes them for foes.
        float goal = strikes || Foe.IsDisciple ? 0 : crowding;
        if (_part != goal)
            Show(_part + Math.Clamp(goal - _part, -perSecond * Clock.Delta, perSecond * Clock.Delta));
    }

    void StepForward(bool isInFront)
    {
        // Whoever strikes from elsewhere is drawn in front already.
        isInFront &= Foe.AttackOriginGridOverride is null;
        if (isInFront && Foe.ThisGrid is { } cell)
            Foe.Renderer.order = SortingOrder.Player.InRow(cell.y - 1);
        else if (_isInFront)
            Foe.UpdateSortingOrder();
        _isInFront = isInFront;
    }

    void Show(float part)
    {
        _part = part;
        Foe.Renderer.dye = Color.Mix(Color.White, shade, part).WithAlpha(Foe.Renderer.dye.A);
    }
}
