using Audio.SFX;
using Engine;

/// <summary>
/// A rock of the hidden mine. One blow with a golden pickaxe breaks it, however hard it was; a blast does so for
/// nothing. What it holds is the player's in the same moment.
/// </summary>
public sealed class MineWallFeature : Wall
{
    /// <summary>
    /// Chosen by its cell, so that a field isn't one stone over and over, and looks the same when he comes back.
    /// </summary>
    public Picture[] looks = [];

    /// <summary>The wall stands split for a blink.</summary>
    public Template? split;

    /// <summary>How a bomb bursts, and what is seen where the stone lay.</summary>
    public Template? squareBlast,
        crossBlast,
        foundStone;

    /// <summary>In a chain each sounds a little higher.</summary>
    public SoundClip? bang;

    HiddenMineRockGenerator? _field;
    HiddenMineSpecialContent _content;
    StoneFind? _find;
    bool _isBreaking;

    public HiddenMineSpecialContent SpecialContent => _content;
    public Vector2Int Cell => ThisGrid?.pos ?? RoomRngKeyUtility.ToGridPos(new(Object.Position, 0));

    /// <summary>Each visit finds a field of its own.</summary>
    protected override string? ConsumedSourceType => null;

    public void Hold(HiddenMineSpecialContent content, HiddenMineRockGenerator field) =>
        (_content, _field) = (content, field);

    public override bool Initialize(Grid? newGrid)
    {
        bool isPlaced = base.Initialize(newGrid);
        maxDurability = 1;
        SetDurability(1);
        if (looks.Length > 0 && thisRenderer is { } shown)
            shown.picture = PlaceLook.Pick(looks, Cell.x, Cell.y);
        return isPlaced;
    }

    public override DamageTaken TakeDamage(DamageInfo info)
    {
        if (!IsHittable || _isBreaking || !IsDugBy(info))
            return default;
        if (HiddenMineLocalState.GoldenPickaxe < 1)
            return Refuse("UI_No_Pickaxe");
        // Before anything is paid: what can't be given stays where it is.
        if (!TryTakeStone())
            return Refuse("UI_Auth_RequestFailed_Info");
        HiddenMineLocalState.TryConsumeGoldenPickaxe(1, MineFinds.KeyOf("pickaxe", Cell));
        SetDurability(0);
        BreakObstacle();
        return new(1);
    }

    public void ForceBreakFromBlast()
    {
        if (IsHittable)
            BreakObstacle();
    }

    public override void BreakObstacle()
    {
        if (_isBreaking || !TryTakeStone())
            return;
        _isBreaking = true;
        _field?.UnregisterRock(this);
        if (split is not null)
            Pool.Get(split, Object.Position);
        HiddenMineLocalState.MarkRockBroken(Cell);
        if (_find is { } find)
            find.Show(foundStone, Object.Position);
        else if (_content == HiddenMineSpecialContent.Bomb)
            MineBlast.Light(this, _field);
        else
            RockLoot.Drop(Cell, OwnRoom);
        base.BreakObstacle();
    }

    /// <summary>By a hero's plain blow, and only what lies right before him.</summary>
    bool IsDugBy(DamageInfo info) =>
        info.Attacker?.Get<Player>() is { } hero
        && (info.AttackData is { } attack ? hero.IsNormalAttackData(attack) : info.IsPlayerNormalAttack)
        && IsDirectlyForwardWallOf(hero);

    /// <summary>True for rocks without one.</summary>
    bool TryTakeStone()
    {
        if (_content != HiddenMineSpecialContent.Stone)
            return true;
        _find ??= StoneFind.TryTake();
        return _find is not null;
    }

    DamageTaken Refuse(string why)
    {
        InGameMessageManager.Instance.ShowLocalizedMessage(why, Object, InGameMessageManager.Warning);
        Sfx.PlayAt(SfxId.World_Wall_Hit, Object.Position);
        return default;
    }
}
