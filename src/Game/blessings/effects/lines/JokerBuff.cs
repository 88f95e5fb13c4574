/// <summary>Does nothing until its blessing breaks a curse, which turns it into one that matches every tag.</summary>
public class JokerBuff : BlessBuff;
