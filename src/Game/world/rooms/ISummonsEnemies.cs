/// <summary>Somebody will step out of it. While one is switched on, its room isn't clear.</summary>
public interface ISummonsEnemies
{
    Engine.SceneObject Object { get; }
}
