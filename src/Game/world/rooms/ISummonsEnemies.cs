/// <summary>
/// A thing out of which an enemy will come. As long as there is one that is switched on, its room isn't clear.
/// </summary>
public interface ISummonsEnemies
{
    Engine.SceneObject Object { get; }
}
