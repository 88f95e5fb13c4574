using Engine;

/// <summary>In a crowd the player must still find the hero at a glance.</summary>
public partial class Player
{
    /// <summary>How far away foes still belong to the crowd, in cells.</summary>
    public int crowdReach = 2;

    /// <summary>So many foes around him are none yet.</summary>
    public int fewFoes = 3;

    /// <summary>With so many it is as dense as it gets.</summary>
    public int manyFoes = 6;

    /// <summary>
    /// By how much <see cref="Crowding"/> changes in a second at most. Foes come and go around him all the time, and
    /// those who stay would flicker.
    /// </summary>
    public float crowdPerSecond = 1;

    bool _isInFront;

    /// <summary>From 0, in calm rooms, to 1.</summary>
    internal float Crowding { get; private set; }

    /// <summary>In a crowd and in danger nothing covers him, neither foes nor what hits them.</summary>
    public override void UpdateSortingOrder()
    {
        base.UpdateSortingOrder();
        if (_isInFront)
            Renderer.order = RoomLayers.SeenThrough;
    }

    /// <summary>
    /// In a crowd, what his helpers and lasting conditions do to a foe is shown smaller than his own blows.
    /// </summary>
    internal static bool IsSmall(in DamageInfo hit) =>
        GameManager.Instance.ActivePlayer is { Crowding: > 0 } hero && !hero.IsOwnBlow(hit.AttackData);

    protected virtual bool IsOwnBlow(AttackData? attack) =>
        IsNormalAttackData(attack) || IsSkillAttackData(attack) || IsHoldChannelBasicAttack(attack);

    void LookAround()
    {
        // While time stands still, a veil may have raised him.
        if (Clock.Delta == 0)
            return;
        float goal = Math.Clamp((float)(FoesAround() - fewFoes) / (manyFoes - fewFoes), 0, 1),
            most = crowdPerSecond * Clock.Delta;
        Crowding += Math.Clamp(goal - Crowding, -most, most);
        bool isInFront = Crowding > 0 || IsWarned;
        if (isInFront == _isInFront)
            return;
        _isInFront = isInFront;
        UpdateSortingOrder();
    }

    int FoesAround()
    {
        if (ThisGrid is not { } stands)
            return 0;
        int foes = 0;
        for (int x = -crowdReach; x <= crowdReach; x++)
        for (int y = -crowdReach; y <= crowdReach; y++)
            // A giant fills several cells.
            if (
                GridRepository.Instance.GetGridAt(stands.x + x, stands.y + y)
                    is { GridEntity: Enemy { IsDisciple: false } foe } cell
                && foe.ThisGrid == cell
            )
                foes++;
        return foes;
    }
}
