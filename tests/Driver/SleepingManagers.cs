using Engine;

/// <summary>
/// For a game that needs only a few managers: adds all others switched off, so that they can be found but do nothing.
/// </summary>
public static class SleepingManagers
{
    static readonly Type[] _all =
    [
        .. typeof(Singleton<>)
            .Assembly.GetTypes()
            .Where(static type =>
                type.BaseType is { IsGenericType: true } known
                && known.GetGenericTypeDefinition() == typeof(Singleton<>)
            ),
    ];

    public static void Add()
    {
        var sleeping = new SceneObject("Sleeping") { IsOn = false, StaysOnLoad = true };
        foreach (Type type in _all)
            sleeping.Add(
                type == typeof(SoundManager)
                    ? new SoundManager { soundDatabase = new(), bgmCatalog = new() }
                    : (Component)Activator.CreateInstance(type)
            );
        // Each foe that falls asks whether a result is shown.
        sleeping.Add(new ResultFlow { panel = null });
    }
}
