namespace TOWN;

/// <summary>Takes the picture for the photo contest. So far there is only its setting.</summary>
public class UIPageCaptureEvent : UIPageBase
{
    public static int SAVE_IMAGE_HEIGHT = 384;
}
