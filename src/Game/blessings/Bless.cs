/// <summary>The record of a blessing.</summary>
public partial class Bless : Item
{
    public BlessBuff? buffEffect;
}
