/// <summary>Marks walls and the like: nothing flies through them, even if they can be broken.</summary>
public interface IStopsProjectiles;
