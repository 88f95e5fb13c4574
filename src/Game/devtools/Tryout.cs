using Engine;

/// <summary>Lets developers try something out by keys, which work as long as this component is there.</summary>
public abstract class Tryout : Component
{
    protected void On(string name, Key key, Action then) =>
        Game.Of<Input>().Add(this, name, key).Pressed += () =>
        {
            // Karma cards are chosen with some of the same keys.
            if (!KarmaManager.Instance.Choices.IsAsking)
                then();
        };
}
