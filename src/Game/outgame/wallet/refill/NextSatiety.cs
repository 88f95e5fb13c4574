using Engine;

/// <summary>Tells when the next point will have grown, and nothing while none grows.</summary>
public sealed class NextSatiety : Component
{
    public required Text next;

    TimeLeft? _shown;

    protected override void LateUpdate()
    {
        TimeLeft left = new((long)(UserCurrencyManager.Instance.RemainingRegenTime * 1000));
        if (left == _shown)
            return;
        _shown = left;
        if (left.IsOver)
            next.Value = "";
        else
            next.Show("refill.next", left);
    }
}
