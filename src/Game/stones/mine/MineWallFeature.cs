using Audio.SFX;
using Engine;
using OutGame.Backend;

/// <summary>
/// A rock of the hidden mine. One blow with a golden pickaxe breaks it, and a blast does so for nothing. Whatever the
/// rock holds belongs to the player at once.
/// </summary>
public sealed class MineWallFeature : Wall
{
    /// <summary>
    /// The cell decides which of these a rock shows, so a field looks the same when the player comes back.
    /// </summary>
    public Picture[] looks = [];

    /// <summary>Shows the rock's two halves for a moment when it breaks.</summary>
    public Template? split;

    /// <summary>The two ways in which a bomb bursts, and what is seen where the stone lay.</summary>
    public Template? squareBlast,
        crossBlast,
        foundStone;

    /// <summary>The sound of a bomb. In a chain each bomb sounds a little higher.</summary>
    public SoundClip? bang;

    HiddenMineRockGenerator _field = null!; // Hold sets it.
    HiddenMineSpecialContent _content;
    StoneFind? _find;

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
        if (!IsHittable || !IsDugBy(info))
            return default;
        if (HiddenMineLocalState.GoldenPickaxe < 1)
            return Refuse("UI_No_Pickaxe");
        // Taken before anything is paid: if the stone can't be given now, the rock must stay.
        if (!TryTakeStone())
            return Refuse(Refusals.Failed);
        HiddenMineLocalState.TryConsumeGoldenPickaxe(1, HiddenMineLocalState.KeyOf("pickaxe", Cell));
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
        if (isBeingDestroyed || !TryTakeStone())
            return;
        _field.UnregisterRock(this);
        if (split is not null)
            Pool.Get(split, Object.Position);
        HiddenMineLocalState.MarkRockBroken(Cell);
        if (_find is { } find)
            find.Show(foundStone!, Object.Position); // Each rock that can hold a stone has it.
        else if (_content == HiddenMineSpecialContent.Bomb)
            MineBlast.Light(this, _field);
        else if (_content != HiddenMineSpecialContent.Stone)
            RockLoot.Drop(Cell, Object.NeedInParents<RoomController>());
        base.BreakObstacle();
    }

    /// <summary>Only a hero's plain blow breaks a rock, and only the one right before him.</summary>
    bool IsDugBy(DamageInfo info) =>
        info.Attacker?.Get<Player>() is { } hero
        && (info.AttackData is { } attack ? hero.IsNormalAttackData(attack) : info.IsPlayerNormalAttack)
        && IsDirectlyForwardWallOf(hero);

    /// <summary>Gives the player the stone in this rock, if it holds one. False when that isn't possible now.</summary>
    bool TryTakeStone()
    {
        if (_content != HiddenMineSpecialContent.Stone)
            return true;
        // He has found it on another device.
        if (_find is null && HiddenMineLocalState.StoneObtainedThisFloor)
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
