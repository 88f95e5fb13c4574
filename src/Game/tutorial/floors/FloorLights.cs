/*
 * Keeps two tables by trigger type: the registered places, and the lights now on. Show takes a
 * type's lights from the pool, and Hide returns them. ForgetPlaces leaves lights on, since Hide
 * needs only the second table.
 */
using System.Numerics;
using Engine;

/// <summary>
/// The lights on the floor that show the way. Rooms say where there can be one, and lessons switch them on.
/// </summary>
public sealed class FloorLights
{
    readonly Dictionary<TutorialFloorTriggerType, List<(Vector2 Place, EnviormentEffectType Effect)>> _places = [];
    readonly Dictionary<TutorialFloorTriggerType, List<Ref<SceneObject>>> _shining = [];

    public void Register(TutorialFloorTriggerType type, Vector2 place, EnviormentEffectType effect)
    {
        if (type == TutorialFloorTriggerType.None)
            return;
        if (!_places.TryGetValue(type, out var places))
            _places[type] = places = [];
        // A place registered twice gets two lights; one added while its type shines waits for the
        // next Hide and Show.
        places.Add((place, effect));
    }

    public void Show(params TutorialFloorTriggerType[] types)
    {
        foreach (TutorialFloorTriggerType type in types)
        {
            // An empty list doesn't count as shining, so a type shown before its places were
            // registered can be lit later.
            if (_shining.GetValueOrDefault(type) is { Count: > 0 })
                continue;
            List<Ref<SceneObject>> shown = _shining[type] = [];
            foreach ((Vector2 place, EnviormentEffectType effect) in _places.GetValueOrDefault(type) ?? [])
                shown.Add(Shine(effect, place));
        }
    }

    public void Hide(params TutorialFloorTriggerType[] types)
    {
        foreach (TutorialFloorTriggerType type in types)
            if (_shining.Remove(type, out List<Ref<SceneObject>>? shown))
                foreach (Ref<SceneObject> light in shown)
                    if (light.Now is { } known)
                        Pool.Return(known);
    }

    /// <summary>
    /// Copies the keys first, since Hide removes them.
    /// </summary>
    public void HideAll() => Hide([.. _shining.Keys]);

    public void ForgetPlaces() => _places.Clear();

    public void Clear()
    {
        ForgetPlaces();
        HideAll();
    }

    /// <summary>
    /// Only Show records the light, so Hide can't return one that was asked for directly.
    /// </summary>
    public static SceneObject? Shine(EnviormentEffectType effect, Vector2 place) =>
        ObjectPoolManager.Instance.Get<Effect>((int)effect, place, category: EffectCategory.Environment);
}
