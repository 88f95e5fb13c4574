using System.Numerics;
using Engine;

/// <summary>Pushing a thing to the next cell. It is there at once; only its picture takes time.</summary>
public partial class GridFeature
{
    const float ShortestPushSeconds = 0.01f;

    Tween? _pushMoveTween;

    public bool IsBeingPushed => _pushMoveTween is { HasEnded: false };

    /// <summary>
    /// Pushes the thing to a free cell beside its own. False, and nothing changes, when it can't go there.
    /// </summary>
    public virtual bool PushMoveTo(Grid? targetGrid, float duration)
    {
        if (ThisGrid is not { } from || targetGrid is null || from.GridEntity != this)
            return false;
        if (!targetGrid.IsFree)
            return false;
        if (Math.Abs(from.x - targetGrid.x) + Math.Abs(from.y - targetGrid.y) != 1)
            return false;
        if (!AllowsMove(from, from, targetGrid) || !AllowsMove(targetGrid, from, targetGrid))
            return false;

        // `base`, since this class's own methods do more: GridClear would end a push that is still seen, even if this
        // one fails, and Initialize would remove the thing if another of its kind was once broken on that cell.
        base.GridClear();
        if (!base.Initialize(targetGrid))
        {
            base.Initialize(from);
            return false;
        }
        StopPushMove();
        UpdateSortingOrder();
        Vector2 start = Object.Position,
            end = new(Vector3Pos.X, Vector3Pos.Y);
        Tween push = Game.Tweens.Run(Object, Math.Max(ShortestPushSeconds, duration), part =>
            Object.Position = Vector2.Lerp(start, end, part)
        );
        _pushMoveTween = push.With(Ease.OutQuad);
        return true;
    }

    public void StopPushMove()
    {
        _pushMoveTween?.Kill();
        _pushMoveTween = null;
    }

    static bool AllowsMove(Grid asked, Grid from, Grid to)
    {
        foreach (GridCover cover in asked.GridCovers)
            if (cover.IsAlive && !cover.AllowsMove(from, to))
                return false;
        return true;
    }
}
