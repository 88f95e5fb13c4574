using Engine;

/// <summary>On the hero's power: a tap tells what it is made of.</summary>
public sealed class PowerTap : Component
{
    public required Picture picture;

    protected override void Created() => Object.Need<Button>().Clicked += Tell;

    void Tell()
    {
        if (GameManager.Instance.ActivePlayer?.AttributeSystem is not { } stats)
            return;
        CombatPowerSnapshots.TryRoundActiveCombatPower(out int all);
        int health = Math.Min(all, (int)MathF.Round(stats.StablePower.OfHealth));
        PopupCanvasManager.Instance.OpenItemSubPopup(
            "entry.power_own",
            Game.Of<Texts>()
                .Format(
                    "entry.power_parts",
                    CombatPowerDisplayFormat.Format(health),
                    // What is left, so that both add up to the number that was tapped.
                    CombatPowerDisplayFormat.Format(all - health)
                ),
            picture,
            Object.Get<Box>()
        );
    }
}
