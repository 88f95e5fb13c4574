/*
 * Shows a character's condition effects with pooled objects. Looping effects stay, one for each
 * status, until they are hidden by status or all together. The others run as coroutines on the
 * carrier, each of which returns its own effect after a short wait and is never recorded among the
 * lasting ones.
 */
using System.Collections;
using System.Numerics;
using Engine;

/// <summary>The effects that show the conditions of one character.</summary>
sealed class ConditionLooks(ConditionHandler carrier)
{
    const float BriefSeconds = 0.3f;

    /// <summary>
    /// Two conditions of the same status share one entry. If its object is gone, the next Show
    /// attaches a new one.
    /// </summary>
    readonly Dictionary<StatusType, Ref<SceneObject>> _lasting = [];

    public void Show(ConditionData data)
    {
        if (!data.isLoopVfx)
            ShowBriefly(data);
        else if (!_lasting.TryGetValue(data.statusTypeToApply, out Ref<SceneObject> look) || look.Now is null)
            _lasting[data.statusTypeToApply] = Attach(data);
    }

    public void ShowBriefly(ConditionData data)
    {
        if (data.vfxPrefab is not null)
            carrier.Run(Co_ShowBriefly(data));
    }

    public void Hide(StatusType status)
    {
        if (_lasting.Remove(status, out Ref<SceneObject> look))
            ObjectPoolManager.Instance.Return(look.Now);
    }

    /// <summary>Call it before the character goes back to the pool, or the effects would go with it.</summary>
    public void HideAll()
    {
        foreach (Ref<SceneObject> look in _lasting.Values)
            ObjectPoolManager.Instance.Return(look.Now);
        // Otherwise a later Hide would return the same objects a second time.
        _lasting.Clear();
    }

    IEnumerator Co_ShowBriefly(ConditionData data)
    {
        Ref<SceneObject> look = Attach(data);
        try
        {
            yield return Wait.Seconds(BriefSeconds);
        }
        finally
        {
            ObjectPoolManager.Instance.Return(look.Now);
        }
    }

    /// <summary>
    /// Gives null when the pool has no object to give, so a looping effect is tried again at the
    /// next Show.
    /// </summary>
    SceneObject? Attach(ConditionData data)
    {
        if (ObjectPoolManager.Instance.Get(data.vfxPrefab, carrier.Object) is not { } look)
            return null;
        // Poison rises from the head.
        if (data.statusTypeToApply == StatusType.Poison)
            look.LocalPosition = Vector2.UnitY;
        return look;
    }
}
