/// <summary>A package that the player did not want to see again on that day.</summary>
public sealed class LimitedPackageAutoPopupSuppressSave
{
    public string packageId = "";
    public string suppressDate = "";
}
