using AzureClient;

/// <summary>The sections of the remote configuration. None is fetched yet, so all are absent.</summary>
public class NetEventFirebaseRemoteConfig
{
    public static AZData? facebook_notice, gold_discount_sale, tip_discount_sale, star_discount_sale;
}
