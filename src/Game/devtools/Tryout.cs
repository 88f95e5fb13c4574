using Engine;

/// <summary>Something to try out by keys, as long as it is there.</summary>
public abstract class Tryout : Component
{
    protected void On(string name, Key key, Action then) =>
        Game.Of<Input>().Add(this, name, key).Pressed += () =>
        {
            // Karma cards are chosen with keys too.
            if (!KarmaManager.Instance.Choices.IsAsking)
                then();
        };
}
