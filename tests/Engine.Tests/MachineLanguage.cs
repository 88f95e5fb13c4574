using System.Globalization;

/// <summary>Writes numbers as a machine of that language does, until it is disposed.</summary>
sealed class MachineLanguage : IDisposable
{
    readonly CultureInfo _own = CultureInfo.CurrentCulture;

    public MachineLanguage(string name) => CultureInfo.CurrentCulture = new(name);

    public void Dispose() => CultureInfo.CurrentCulture = _own;
}
