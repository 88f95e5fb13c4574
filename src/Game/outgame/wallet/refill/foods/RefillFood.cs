using Engine;
using OutGame.Backend;

/// <summary>
/// Something to eat in the refill popup, which serves whatever lies in it. So another food is a class here and a card
/// in `satiety-charge-popup.xml`.
/// </summary>
public abstract class RefillFood : Component
{
    /// <summary>The picture from which it flies into the gauge.</summary>
    public required Image food;

    /// <summary>Says how much of it is left.</summary>
    public required Text left;

    /// <summary>How much satiety it gives.</summary>
    public abstract int Gives { get; }

    /// <summary>How many times the player can still eat it.</summary>
    public abstract int Left { get; }

    /// <summary>The buttons that lead to it, of which only one is shown.</summary>
    public abstract IReadOnlyList<Button> Buttons { get; }

    /// <summary>What flies into the gauge.</summary>
    public virtual Picture? Bite => food.picture;

    /// <summary>
    /// The server may have counted a chocolate as eaten without being heard. Nothing else can be eaten before that is
    /// settled.
    /// </summary>
    protected virtual bool WaitsForChocolate => TimedChocolateService.HasPendingRequest;

    protected static SatietyRefills Refills => UserCurrencyManager.Instance.Refills;

    /// <returns>True once the player has eaten. Otherwise he has read why he hasn't.</returns>
    public abstract Task<bool> Eat();

    /// <param name="isBusy">Something is being eaten, so nothing else can be.</param>
    public void Show(bool isBusy)
    {
        foreach (Button button in Buttons)
            button.isPressable = Left > 0 && !isBusy && !WaitsForChocolate;
        ShowLeft();
    }

    /// <summary>Shows that the player waits for this food.</summary>
    public virtual void ShowWaiting(bool isWaiting) { }

    protected abstract void ShowLeft();

    /// <summary>Shows a message in front of the popup.</summary>
    /// <returns>Always false, so that <see cref="Eat"/> can end with it.</returns>
    protected static bool Refuse(string message = "satiety_charge_failed")
    {
        SystemMessages.Refuse(message, SystemMessages.ShortSeconds);
        return false;
    }
}
