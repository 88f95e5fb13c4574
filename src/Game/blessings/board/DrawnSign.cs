using Audio.SFX;
using Engine;

/// <summary>
/// Shows that chance has given a blessing its sign, and may give the next one of its name another: the sign turns like
/// a coin through all that it could have become, and stops. A sign that could be no other stays as it is.
/// </summary>
public sealed class DrawnSign : Component
{
    public required BingoSlotUI slot;

    /// <summary>What turns: the whole slot, or only the sign on it.</summary>
    public required Box coin;

    public float seconds = 1.4f;

    /// <summary>How many other sides pass before the last one.</summary>
    public int sides = 5;

    /// <summary>
    /// The blessings whose signs have turned to the end. If one did so again, it would look as if the player could have
    /// it drawn anew.
    /// </summary>
    readonly HashSet<string> _seen = [];

    /// <summary>Turns the sign of the blessing in the slot, unless it has done so before.</summary>
    public void Turn()
    {
        if (slot.GetCurrentBless() is not { ActiveTags.Count: > 0 } blessing || _seen.Contains(blessing.InstanceID))
            return;
        BlessTag[] signs =
        [
            .. blessing
                .BaseData.buffEffect.possibleConditions.Select(static condition => condition.possibleTag)
                .Prepend(blessing.ActiveTags.First())
                .Distinct(),
        ];
        if (signs.Length == 1)
            return;
        Settle();
        Game.Tweens.Run(this, seconds, part => Show(blessing, signs, sides * (1 - part)))
            .InRealTime()
            .With(Ease.OutQuad)
            .OnCompleted(() =>
            {
                _seen.Add(blessing.InstanceID);
                Sfx.PlayUI(SfxId.UI_Toggle);
            });
    }

    /// <summary>Stops it at once, and without a sound.</summary>
    public void Settle() => Game.Tweens.Kill(this, atEnd: true);

    protected override void Disabled() => Settle();

    void Show(BlessInstance blessing, BlessTag[] signs, float left)
    {
        // By now another blessing may lie there.
        bool isThere = slot.GetCurrentBless() == blessing;
        coin.Object.LocalScale = new(isThere ? MathF.Abs(MathF.Cos(left * MathF.PI)) : 1, 1);
        if (isThere)
            slot.ShowSign(signs[(int)MathF.Round(left) % signs.Length]);
    }
}
