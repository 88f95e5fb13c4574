/*
 * Shows the effects of conditions with pooled objects attached to the carrier. A looping effect
 * exists once per status in _looks and stays until HideIfLast or HideAll returns it, while any
 * other runs in a coroutine that returns it after a moment.
 */
using System.Collections;
using System.Numerics;
using Engine;

/// <summary>What is seen of conditions.</summary>
public partial class ConditionHandler
{
    const float BriefStatusVfxDuration = 0.3f;

    /// <summary>
    /// Conditions without a status share the entry of None.
    /// </summary>
    readonly Dictionary<StatusType, Ref<SceneObject>> _looks = [];

    void Show(ConditionData data)
    {
        // A looping effect is attached only if none is there or the earlier object is gone.
        if (!data.isLoopVfx)
            ShowBriefly(data);
        else if (!_looks.TryGetValue(data.statusTypeToApply, out Ref<SceneObject> look) || look.Now is null)
            _looks[data.statusTypeToApply] = Attach(data);
    }

    /// <summary>It stays as long as any other condition of the status shows it.</summary>
    void HideIfLast(ConditionData data)
    {
        // The ended condition must have left _active before, or it would find itself here.
        foreach (ActiveCondition other in _active)
            if (other.Data.isLoopVfx && other.Data.statusTypeToApply == data.statusTypeToApply)
                return;
        if (_looks.Remove(data.statusTypeToApply, out Ref<SceneObject> look))
            ObjectPoolManager.Instance.Return(look.Now);
    }

    /// <summary>Before the carrier goes to the pool, or they would go with it.</summary>
    void HideAll()
    {
        foreach (Ref<SceneObject> look in _looks.Values)
            ObjectPoolManager.Instance.Return(look.Now);
        _looks.Clear();
    }

    void ShowBriefly(ConditionData data)
    {
        if (data.vfxPrefab is not null)
            Run(Co_ShowBriefly(data));
    }

    IEnumerator Co_ShowBriefly(ConditionData data)
    {
        Ref<SceneObject> look = Attach(data);
        // The finally block also returns the object if the iterator is disposed during the wait.
        try
        {
            yield return Wait.Seconds(BriefStatusVfxDuration);
        }
        finally
        {
            ObjectPoolManager.Instance.Return(look.Now);
        }
    }

    SceneObject? Attach(ConditionData data)
    {
        if (data.vfxPrefab is null || ObjectPoolManager.Instance.Get(data.vfxPrefab, Object) is not { } look)
            return null;
        // Poison rises from the head.
        if (data.statusTypeToApply == StatusType.Poison)
            look.LocalPosition = Vector2.UnitY;
        return look;
    }
}
