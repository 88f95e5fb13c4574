/// <summary>A blessing that a hero owns.</summary>
public partial class BlessInstance;
