using Engine;

/// <summary>
/// For a game that is made of a few managers only: the others are there, so that they can be asked, but never wake up.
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
    }
}
