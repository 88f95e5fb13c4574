using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>A hole that becomes a bridge when its room is cleared.</summary>
public sealed class SecretFloorTile : GridTile, IRoomEntrySyncListener
{
    /// <summary>Shown while there is a floor.</summary>
    public required Sprite revealRenderer;
    public Picture? defaultRevealSprite;
    public List<SecretFloorStageSpriteEntry> revealSpritesByStage = [];

    /// <summary>The effect of a plank that breaks off behind the hero.</summary>
    public Template? crumble;

    RoomController? _ownerRoom;
    bool _isRevealed;

    public override bool IsWalkable => _isRevealed;

    public override bool Initialize(Grid? newGrid)
    {
        if (!base.Initialize(newGrid))
            return false;
        _ownerRoom = Object.NeedInParents<RoomController>();
        StageType stage = _ownerRoom.GetEffectiveStageType();
        if ((revealSpritesByStage.Find(entry => entry.stageType == stage)?.sprite ?? defaultRevealSprite) is { } floor)
            revealRenderer.picture = floor;
        // At the border the bridge is the way in, until the boss breaks it.
        bool isBridge =
            _ownerRoom.Type == RoomType.BorderBlockade
            && SaveLoadDataManager.Instance.CurrentGameMode == GameModeType.BorderBlockade;
        if (!isBridge)
            _ownerRoom.onRoomCleared += Reveal;
        if (isBridge || _ownerRoom.IsCleared)
            Reveal();
        else
            Hide();
        return true;
    }

    /// <summary>A room without a fight never raises the event that it was cleared, so this looks for itself.</summary>
    public void HandleRoomEntered(RoomController roomController, Room room)
    {
        if (roomController.IsCleared)
            Reveal();
    }

    public void Reveal() => Show(true);

    public void Hide() => Show(false);

    /// <summary>
    /// Becomes a hole at once. The planks are seen falling one after the other, those nearest to the hero first.
    /// </summary>
    public void CollapseForBossIntro()
    {
        Hide();
        Run(Co_Fall());
    }

    protected override void Destroyed()
    {
        // Null if the tile was never placed, because its cell was taken.
        if (_ownerRoom is not null)
            _ownerRoom.onRoomCleared -= Reveal;
    }

    IEnumerator Co_Fall()
    {
        const float SecondsByCell = 0.07f,
            FallSeconds = 0.45f,
            Depth = 0.7f,
            Smaller = 0.35f;
        SceneObject plank = revealRenderer.Object;
        Vector2 place = plank.LocalPosition;
        try
        {
            revealRenderer.IsOn = true;
            yield return Wait.Seconds(
                SecondsByCell
                    * GridRepository.Instance.GetManhattanDistance(
                        ThisGrid,
                        GameManager.Instance.ActivePlayer?.ThisGrid
                    )
            );
            if (crumble is not null)
                Pool.Get(crumble, Object.Position);
            Sfx.PlayAt(SfxId.World_Box_Break, Object.Position);
            yield return Game.Tweens.Run(this, FallSeconds, part =>
            {
                // The plank shrinks towards the middle of its cell.
                plank.LocalScale = new(1 - Smaller * part);
                plank.LocalPosition = place * (1 - Smaller * part) - new Vector2(0, Depth * part * part);
                revealRenderer.tint = revealRenderer.tint.WithAlpha(1 - part * part);
            });
        }
        finally
        {
            revealRenderer.IsOn = _isRevealed;
            revealRenderer.tint = revealRenderer.tint.WithAlpha(1);
            plank.LocalPosition = place;
            plank.LocalScale = Vector2.One;
        }
    }

    void Show(bool isFloor)
    {
        _isRevealed = isFloor;
        ThisTerrainType = isFloor ? TerrainType.Normal : TerrainType.Hole;
        revealRenderer.IsOn = isFloor;
    }
}

/// <summary>The picture of the bridge in one stage.</summary>
public sealed class SecretFloorStageSpriteEntry
{
    public required StageType stageType;
    public Picture? sprite;
}
