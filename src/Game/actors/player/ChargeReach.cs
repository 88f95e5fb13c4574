using Engine;

/// <summary>
/// Blue cells say how far the skill reaches while it charges, as long as the player is new to this hero, and always
/// where he practises or shoots at a foe who stands too far away.
/// </summary>
public sealed class ChargeReach : Component
{
    const int ChargesToKnow = 5,
        LongestRoom = 20;

    public required Template cell;

    readonly List<SceneObject> _shown = [];
    bool _isCharging;

    /// <summary>
    /// The way that the cells show; null while none do. A mouse can turn the hero while he charges.
    /// </summary>
    Direction? _way;

    /// <summary>The attack whose cells they are. A later stage of the charge may reach farther.</summary>
    AttackData? _attack;

    Player Hero => field ??= Object.Need<Player>();

    /// <summary>Whether all shots end before the foe at whom he aims.</summary>
    bool FallsShort =>
        Hero.IsHoldChannelActive
        && !Hero.ReachesFoe
        && GridQuery
            .GetLineCharacters(Hero.ThisGrid, Hero.Direction, LongestRoom, static one => one is Enemy { IsDie: false })
            .Count > 0;

    protected override void LateUpdate()
    {
        if (_way is { } way && (way != Hero.Direction || _attack != Hero.thisController.Skill.Attack))
        {
            Hide();
            Show();
        }
        if ((Hero.IsChargingActiveSkill || Hero.IsHoldChannelActive) == _isCharging)
            return;
        _isCharging = !_isCharging;
        if (_isCharging && TryTeach())
            Show();
        else
            Hide();
    }

    protected override void Disabled()
    {
        Hide();
        _isCharging = false;
    }

    /// <summary>
    /// Whether this charge shows the cells. Each one that does brings the player nearer to knowing them.
    /// </summary>
    bool TryTeach()
    {
        if (GameManager.Instance.IsCharacterPracticeActive)
            return true;
        // The tutorial has marks of its own, and in the camp there is nobody to be struck.
        if (TutorialManager.IsTutorialStage || GameManager.Instance.CurrentState == GameManager.GameState.Camp)
            return false;
        if (FallsShort)
            return true;
        KeyValueStore store = Game.Of<KeyValueStore>();
        string key = $"charges_of_{Hero.playerType}";
        int charges = store.GetInt(key);
        if (charges >= ChargesToKnow)
            return false;
        store.SetInt(key, charges + 1);
        store.FlushSoon();
        return true;
    }

    void Show()
    {
        _way = Hero.Direction;
        _attack = Hero.thisController.Skill.Attack;
        foreach (Vector2Int offset in Hero.ReachNow)
            if (
                GridQuery.GetLocalDirectionalGrid(Hero.ThisGrid, offset, Hero.Direction) is
                { GridTile: not null, GridEntity: not RoomWall } reached
            )
                _shown.Add(Pool.Get(cell, new(reached.x, reached.y)));
    }

    void Hide()
    {
        foreach (SceneObject mark in _shown)
            Pool.Return(mark);
        _shown.Clear();
        _way = null;
    }
}
